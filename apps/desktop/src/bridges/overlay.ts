/** The voice panel page's bridge script. To come. */

/** The launcher page's bridge script. To come. */

import { useApiErrorText } from '../../core/server/errorTexts'
import { useCommunitySettingsI18n } from '../../shell/parts/texts'
import type { ImageUploadTexts } from '../../shell/parts/useImageUpload'

/** Why a picture was not taken, for every section that uploads some. */
export function useUploadTexts(): ImageUploadTexts {
  const { t } = useCommunitySettingsI18n()
  const failed = useApiErrorText()
  return {
    tooLarge: (size) => t('upload.tooLarge', { size }),
    unsupported: () => t('upload.unsupported'),
    failed,
  }
}

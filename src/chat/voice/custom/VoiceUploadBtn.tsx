import { useTranslation } from 'react-i18next';
import { toast } from '@/platform/toast';
import { UploadSvg } from '@/ui/icons';
import { Button } from '@/ui/kit';
import type { VoiceFile } from '../service/fileTypes';
import { pickRecording } from './pickRecording';
import { SelectedRecording } from './SelectedRecording';

interface VoiceUploadBtnProps {
  /** The URI of the selected recording. */
  file?: string;
  /** Called with the new recording, or with null to remove the selected recording. */
  updateFile: (file: VoiceFile | null) => void;
  /**
   * Whether a voice is being generated from the recording. If so, the button that removes the
   * recording only shows an error.
   */
  disableDelete?: boolean;
}

/**
 * Lets the user pick a recording, and then shows the recording with its duration. Removes a
 * recording that is too short or too long.
 */
export function VoiceUploadBtn({ file, updateFile, disableDelete = false }: VoiceUploadBtnProps) {
  const { t } = useTranslation();
  const pick = async () => {
    const picked = await pickRecording();
    if (picked) updateFile(picked);
  };
  const removeUnlessGenerating = () => {
    if (disableDelete) toast.error(t('当前音色正在生成中，无法删除'));
    else updateFile(null);
  };
  if (file) {
    return (
      <SelectedRecording
        key={file}
        uri={file}
        onRemove={removeUnlessGenerating}
        onInvalidDuration={() => updateFile(null)}
      />
    );
  }
  return (
    <Button
      accessibilityLabel={t('上传文件')}
      text={t('上传文件')}
      slot={<UploadSvg />}
      className="min-h-[52px] flex-row items-center rounded-[26px] bg-surface-muted"
      textClassName="text-[15px]"
      onPress={() => void pick()}
    />
  );
}

import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { isValidJson } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { useProfile } from '@/core/profile';
import { deviceInfo } from '@/platform/device';
import { pickDocument } from '@/platform/documents';
import { files } from '@/platform/files';
import { toast } from '@/platform/toast';
import { UploadSvg } from '@/ui/icons';
import { Button, FullScreenLoading, ThemedText } from '@/ui/kit';
import { importCloudBackup, type MomentsRestoreOutcome } from '../afterSignIn/cloudBackup';
import { useMomentsImport } from './useMomentsImport';

/**
 * A button that imports moments (posts) from a file, and nothing else. Only visible to beta testers
 * and on simulators.
 */
export function ImportFileInternal() {
  const { t } = useTranslation();
  const { id, isBetaUser } = useProfile().profile;
  const { askToImport, isImporting } = useMomentsImport();
  if (!isBetaUser && deviceInfo.isPhysicalDevice) return null;

  const importMoments = async (text: string): Promise<MomentsRestoreOutcome> => {
    const { moments } = await importCloudBackup(text, id);
    return moments ? 'restored' : 'noMoments';
  };
  const chooseFile = async () => {
    sensorTrack.click('import_chat_history_click', { content_add_info: { type: 'local' } });
    try {
      const file = await pickDocument('application/json');
      if (!file) return;
      const text = await files.readText(file.uri);
      if (isValidJson(text)) askToImport(t('确定从该文件导入？'), () => importMoments(text));
      else toast.error(t('文件格式不正确'));
    } catch (error) {
      logger.error('读取动态文件失败:', error);
      toast.error(t('导入失败'));
    }
  };

  return (
    <View className="gap-3">
      <ThemedText role="heading" className="pl-4 font-medium">
        {t('导入动态')}
      </ThemedText>
      <Button
        className="min-h-[88px] w-full flex-col gap-2 rounded-[20px] border border-dashed border-text/30 px-4"
        onPress={() => void chooseFile()}
      >
        <UploadSvg />
        <ThemedText type="moment">{t('点击选择JSON 文件')}</ThemedText>
      </Button>
      <FullScreenLoading visible={isImporting} />
    </View>
  );
}

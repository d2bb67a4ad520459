import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { isValidJson } from '@/core/app';
import { useProfile } from '@/core/profile';
import { device } from '@/platform/device';
import { pickDocument } from '@/platform/documents';
import { toast } from '@/platform/toast';
import { getFile } from '@/session';
import { UploadSvg } from '@/ui/icons';
import { Button, ThemedText } from '@/ui/kit';
import { importCloudBackup } from '../afterSignIn/cloudBackup';
import { trackBackupPress, useMomentsImport, type MomentsImportOutcome } from './useMomentsImport';

/** Lets beta testers import moments from a file. Simulators show this, too. */
export function ImportFileInternal() {
  const { t } = useTranslation();
  const { id, isBetaUser } = useProfile().profile;
  const askToImport = useMomentsImport();
  if (!isBetaUser && device.isPhysicalDevice) return null;

  const importMoments = async (text: string): Promise<MomentsImportOutcome> => {
    const { moments } = await importCloudBackup(text, id);
    if (!moments) throw new Error('The file has no moments');
    return 'imported';
  };
  const chooseFile = async () => {
    trackBackupPress('import', 'local');
    try {
      const file = await pickDocument('application/json');
      if (!file) return;
      const text = await getFile(file.uri, false);
      if (isValidJson(text)) askToImport(t('确定从该文件导入？'), () => importMoments(text));
      else toast.error(t('文件格式不正确'));
    } catch {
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
    </View>
  );
}

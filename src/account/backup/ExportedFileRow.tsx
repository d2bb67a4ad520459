import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import Animated, { FadeIn, FadeOut, LinearTransition } from 'react-native-reanimated';
import { logger } from '@/core/diagnostics';
import { showAlert } from '@/platform/alert';
import { files } from '@/platform/files';
import { toast } from '@/platform/toast';
import { getFilePath } from '@/session';
import { TrashIcon } from '@/ui/icons';
import { Button } from '@/ui/kit';
import { RestoreIcon, ShareIcon } from './backupIcons';
import { formatFileSize } from './formatFileSize';
import type { ExportedFile } from './useExportedFiles';

export function ExportedFileRow({
  file: { name, size },
  isFirst,
  onDelete,
}: {
  file: ExportedFile;
  isFirst: boolean;
  onDelete: () => void;
}) {
  const { t } = useTranslation();

  const share = async () => {
    try {
      const canShare = await files.canExport();
      if (!canShare) {
        toast.error(t('分享功能不可用'));
        return;
      }
      await files.export(getFilePath(name), { mimeType: 'application/json', title: name });
    } catch (error) {
      logger.error('分享导出文件失败:', error);
      toast.error(t('无法分享文件'));
    }
  };
  const askToDelete = () =>
    showAlert(t('确定要删除吗？'), name, [
      { text: t('取消'), style: 'cancel' },
      { text: t('确定删除'), style: 'destructive', onPress: onDelete },
    ]);

  return (
    <Animated.View
      entering={FadeIn}
      exiting={FadeOut}
      layout={LinearTransition}
      className="min-h-[60px] flex-row items-center gap-3 py-2 pl-4 pr-2"
    >
      {isFirst ? null : <View className="absolute inset-x-4 top-0 h-px bg-text/10" />}
      <RestoreIcon />
      <View className="min-w-0 flex-1">
        <Text numberOfLines={1} className="text-[15px] leading-5 text-text">
          {name}
        </Text>
        <Text className="text-[13px] leading-[18px] text-text/70">{formatFileSize(size)}</Text>
      </View>
      <View className="flex-row">
        <Button
          accessibilityLabel={`${t('分享')} ${name}`}
          className="h-11 w-11 rounded-full"
          onPress={() => void share()}
        >
          <ShareIcon />
        </Button>
        <Button
          accessibilityLabel={`${t('删除')} ${name}`}
          className="h-11 w-11 rounded-full"
          onPress={askToDelete}
        >
          <TrashIcon />
        </Button>
      </View>
    </Animated.View>
  );
}

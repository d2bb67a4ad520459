import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Button, ThemedText } from '@/ui/kit';
import { ExportedFileRow } from './ExportedFileRow';
import { useExportedFiles } from './useExportedFiles';

/** The list of exported backup files, with a button to export another file. */
export function ExportAllData() {
  const { t } = useTranslation();
  const { files, isExporting, exportFile, deleteFile } = useExportedFiles();

  return (
    <View className="gap-3">
      <View className="flex-row items-center justify-between gap-3 pl-4">
        <ThemedText role="heading" className="shrink font-medium">
          {t('导出记录')}
        </ThemedText>
        <Button
          variant="linear"
          text={t('导出到本地')}
          disabled={isExporting}
          className="w-auto shrink"
          textClassName="text-[15px] leading-5 text-text"
          onPress={() => void exportFile()}
        />
      </View>
      {files.length === 0 ? (
        <View className="items-center rounded-[20px] bg-surface px-4 py-8">
          <ThemedText type="comment" className="text-center text-text/70">
            {t('导出后的记录会显示在这里')}
          </ThemedText>
        </View>
      ) : (
        <View className="overflow-hidden rounded-[20px] bg-surface">
          {files.map((file, index) => (
            <ExportedFileRow
              key={file.name}
              file={file}
              isFirst={index === 0}
              onDelete={() => deleteFile(file.name)}
            />
          ))}
        </View>
      )}
    </View>
  );
}

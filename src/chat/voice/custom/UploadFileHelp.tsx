import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { cn } from '@/core/app';
import { Navbar, ThemedText } from '@/ui/kit';
import {
  VOICE_UPLOAD_DURATION_SECONDS,
  VOICE_UPLOAD_MAX_SIZE_MB,
  VOICE_UPLOAD_SUPPORTED_FORMAT_ROWS,
} from '../service/uploadLimits';

function TableRow({
  cells,
  isHead: isHeader = false,
}: {
  cells: readonly string[];
  isHead?: boolean;
}) {
  return (
    <View
      role="row"
      className={cn('flex-row gap-3 px-4 py-3', !isHeader && 'border-t border-text/10')}
    >
      {cells.map((cell) => (
        <View key={cell} role={isHeader ? 'columnheader' : 'cell'} className="flex-1">
          <ThemedText type="moment" className={cn(isHeader && 'font-semibold')}>
            {cell}
          </ThemedText>
        </View>
      ))}
    </View>
  );
}

/** A help page with the requirements for recordings. */
export function UploadFileHelp() {
  const { t } = useTranslation();
  const conditions = [
    t('1. 音频时长在 {{min}}-{{max}} 秒之间', VOICE_UPLOAD_DURATION_SECONDS),
    t('2. 文件小于 {{size}}MB', { size: VOICE_UPLOAD_MAX_SIZE_MB }),
    t('3. 音频的开头部分有说话的声音'),
    t('4. 音频格式在以下范围之内：'),
  ];
  return (
    <View className="flex-1 bg-background">
      <Navbar transparent title={t('上传音色文件')} />
      <ScrollView className="flex-1" contentContainerClassName="gap-4 px-4 pb-10 pt-2">
        <View className="gap-1.5 px-1">
          <ThemedText className="mb-1 font-medium">
            {t('如音频上传失败，请检查是否满足以下条件：')}
          </ThemedText>
          {conditions.map((condition) => (
            <ThemedText key={condition} type="moment" className="text-text/80">
              {condition}
            </ThemedText>
          ))}
        </View>
        <View role="table" className="overflow-hidden rounded-[20px] bg-surface">
          <TableRow isHead cells={[t('支持的文件格式'), t('常见扩展名')]} />
          {VOICE_UPLOAD_SUPPORTED_FORMAT_ROWS.map((row) => (
            <TableRow key={row[0]} cells={row} />
          ))}
        </View>
      </ScrollView>
    </View>
  );
}

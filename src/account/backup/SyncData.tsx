import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { formatTime } from '@/core/i18n/formatTime';
import { Button, FullScreenLoading, GradientButton, Navbar, ThemedText } from '@/ui/kit';
import { ExportAllData } from './ExportAllData';
import { ImportFileInternal } from './ImportFileInternal';
import { useCloudBackup } from './useCloudBackup';

/** The screen on which users back up and restore their moments (posts). */
export function SyncData() {
  const { t } = useTranslation();
  const { latest, hasLoadFailed, reload, isBusy, backUp, importLatest } = useCloudBackup();

  return (
    <View className="flex-1 bg-background">
      <Navbar transparent title={t('动态备份')} />
      <ScrollView contentContainerClassName="gap-6 px-4 pb-8 pt-3">
        <View className="gap-3">
          <GradientButton
            text={t('备份到云端（推荐）')}
            isBusy={isBusy}
            className="w-full px-4"
            textClassName="text-[18px]"
            onPress={() => void backUp()}
          />
          {latest ? (
            <>
              <View className="flex-row items-center justify-center gap-2">
                <View className="h-2 w-2 rounded-full bg-success" />
                <ThemedText type="comment" className="shrink text-text/70">
                  {t('上次成功备份: {{time}}', {
                    time: formatTime(new Date(latest.createdAt), 'YYYY-MM-DD HH:mm:ss'),
                  })}
                </ThemedText>
              </View>
              <Button
                variant="linear"
                text={t('从云端导入')}
                className="min-h-14"
                textClassName="text-text"
                onPress={importLatest}
              />
            </>
          ) : null}
          {hasLoadFailed ? (
            <Button
              text={t('加载失败，点击重试')}
              className="min-h-11"
              textClassName="text-[14px] text-text/70"
              onPress={reload}
            />
          ) : null}
        </View>
        <ExportAllData />
        <ImportFileInternal />
      </ScrollView>
      <FullScreenLoading visible={isBusy} />
    </View>
  );
}

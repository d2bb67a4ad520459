import { useQuery } from '@tanstack/react-query';
import { router, useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { voiceCloneQuotaQuery } from '@/core/balance';
import { queryClient } from '@/core/query';
import { PlusIcon } from '@/ui/icons';
import { Button, PINK_TEXT_CLASS, PINK_TEXT_COLORS, ThemedActivityIndicator } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import { clonedVoicesQuery } from './clonedVoiceQueries';
import { SectionTitle } from './SectionTitle';
import { VoicePlayer, type VoicePlayerProps } from './VoicePlayer';

/**
 * Fetches all pages at once. Loading more on scroll would not work, because the built-in voices
 * follow below this list.
 */
function useClonedVoices() {
  const {
    data: voices = [],
    isError,
    isFetching,
    isLoading,
    refetch,
  } = useQuery(clonedVoicesQuery);

  const reload = useCallback(() => {
    void refetch({ cancelRefetch: false });
    // Also update the cached number of voices that the user can still clone. The wallet shows this
    // number, which changes when the user clones a voice.
    void queryClient.prefetchQuery(voiceCloneQuotaQuery);
  }, [refetch]);
  useFocusEffect(reload);

  const isRetrying = isError && isFetching;
  return { voices, isLoading: isLoading || isRetrying, hasFailed: isError && !isFetching, reload };
}

/** The user's cloned voices, with a button that opens the cloning screen. */
export function VoiceCustomEntry(rowProps: Omit<VoicePlayerProps, 'voice'>) {
  const { t } = useTranslation();
  const { colorScheme } = useTheme();
  const { voices, isLoading, hasFailed, reload } = useClonedVoices();

  const openCloning = () => {
    sensorTrack.click('item_card_click');
    router.push('/chat/voice/custom');
  };
  return (
    <View className="gap-2.5">
      <SectionTitle text={t('定制音色列表')} />
      {voices.length > 0 ? (
        <View role="radiogroup" aria-label={t('定制音色列表')} className="gap-2.5">
          {voices.map((voice) => (
            <VoicePlayer key={voice.id} voice={voice} {...rowProps} />
          ))}
        </View>
      ) : null}
      {isLoading ? <ThemedActivityIndicator size="small" /> : null}
      {hasFailed ? (
        <Button
          text={t('加载失败，点击重试')}
          className="min-h-11"
          textClassName="text-[14px] text-text/70"
          onPress={reload}
        />
      ) : null}
      <Button
        accessibilityLabel={t('定制新的音色')}
        text={t('定制新的音色')}
        slot={
          <View className="pr-1">
            <PlusIcon size={16} color={PINK_TEXT_COLORS[colorScheme]} />
          </View>
        }
        className="min-h-14 rounded-[20px] border-[1.5px] border-dashed border-primary px-4"
        textClassName={`text-[16px] ${PINK_TEXT_CLASS}`}
        onPress={openCloning}
      />
    </View>
  );
}

import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { PlusIcon } from '@/ui/icons';
import { Button, PINK_TEXT, READABLE_PINK, ThemedActivityIndicator } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import { SectionTitle } from './SectionTitle';
import { useClonedVoices } from './useClonedVoices';
import { VoicePlayer, type VoicePlayerProps } from './VoicePlayer';

/** The voices that the user has made, and the way to make another. */
export function VoiceCustomEntry(row: Omit<VoicePlayerProps, 'voice'>) {
  const { t } = useTranslation();
  const { colorScheme } = useTheme();
  const { voices, isLoading, isError, readAgain } = useClonedVoices();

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
            <VoicePlayer key={voice.id} voice={voice} {...row} />
          ))}
        </View>
      ) : null}
      {isLoading ? <ThemedActivityIndicator size="small" /> : null}
      {isError ? (
        <Button
          text={t('加载失败，点击重试')}
          className="min-h-11"
          textClassName="text-[14px] text-text/70"
          onPress={readAgain}
        />
      ) : null}
      <Button
        accessibilityLabel={t('定制新的音色')}
        text={t('定制新的音色')}
        slot={
          <View className="pr-1">
            <PlusIcon size={16} color={READABLE_PINK[colorScheme]} />
          </View>
        }
        className="min-h-14 rounded-[20px] border-[1.5px] border-dashed border-primary px-4"
        textClassName={`text-[16px] ${PINK_TEXT}`}
        onPress={openCloning}
      />
    </View>
  );
}

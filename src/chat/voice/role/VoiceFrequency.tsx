import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import type { FeatureUseFrequency } from '@/model';
import { ThemedText } from '@/ui/kit';
import { VOICE_MESSAGE_FREQUENCIES } from './voiceMessageFrequencies';
import { SectionTitle } from './SectionTitle';
import { SegmentedControl } from './SegmentedControl';

interface VoiceFrequencyProps {
  frequency: FeatureUseFrequency;
  onChange: (frequency: FeatureUseFrequency) => void;
}

export function VoiceFrequency({ frequency, onChange }: VoiceFrequencyProps) {
  const { t } = useTranslation();
  const description = VOICE_MESSAGE_FREQUENCIES.find(
    ({ value }) => value === frequency,
  )?.description;
  return (
    <View className="gap-3">
      <SectionTitle text={t('语音回复的频次')} />
      <SegmentedControl
        label={t('语音回复的频次')}
        choices={VOICE_MESSAGE_FREQUENCIES.map(({ value, title }) => ({ value, title: t(title) }))}
        value={frequency}
        onChange={onChange}
      />
      <ThemedText type="comment" className="px-1 text-text/70">
        {t(description ?? '')}
      </ThemedText>
    </View>
  );
}

import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import type { Frequency } from '@/model';
import { ThemedText } from '@/ui/kit';
import { FREQUENCIES } from './frequency';
import { SectionTitle } from './SectionTitle';
import { Segments } from './Segments';

interface VoiceFrequencyProps {
  frequency: Frequency;
  onChange: (frequency: Frequency) => void;
}

/** How often the role answers with its voice. */
export function VoiceFrequency({ frequency, onChange }: VoiceFrequencyProps) {
  const { t } = useTranslation();
  const description = FREQUENCIES.find(({ value }) => value === frequency)?.description;
  return (
    <View className="gap-3">
      <SectionTitle text={t('语音回复的频次')} />
      <Segments
        label={t('语音回复的频次')}
        choices={FREQUENCIES.map(({ value, title }) => ({ value, title: t(title) }))}
        value={frequency}
        onChange={onChange}
      />
      <ThemedText type="comment" className="px-1 text-text/70">
        {t(description ?? '')}
      </ThemedText>
    </View>
  );
}

import type { TextInputProps } from 'react-native';
import { View } from 'react-native';
import { useTranslation } from 'react-i18next';
import { ThemedInput, ThemedText } from '@/ui/kit';
import { MAX_VOICE_NAME_LENGTH, truncateVoiceName } from './voiceName';

interface VoiceNameInputProps extends Omit<TextInputProps, 'onChangeText'> {
  value: string;
  onChangeText: (name: string) => void;
}

export function VoiceNameInput({ value, onChangeText, ...input }: VoiceNameInputProps) {
  const { t } = useTranslation();
  return (
    <View className="w-full gap-1">
      <ThemedInput
        accessibilityLabel={t('音色名称')}
        maxLength={MAX_VOICE_NAME_LENGTH}
        className="rounded-2xl bg-surface-muted px-3.5"
        value={value}
        onChangeText={(name) => onChangeText(truncateVoiceName(name))}
        {...input}
      />
      <ThemedText type="sm" className="text-right text-text/70">
        {`${value.length}/${MAX_VOICE_NAME_LENGTH}`}
      </ThemedText>
    </View>
  );
}

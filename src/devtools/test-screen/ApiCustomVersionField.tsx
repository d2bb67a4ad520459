import { useState } from 'react';
import { View } from 'react-native';
import { ThemedText } from '@/ui/kit';
import { ActionButton } from '../parts/ActionButton';
import { InputWithoutAutocorrect } from '../parts/InputWithoutAutocorrect';

interface ApiCustomVersionFieldProps {
  /** Stores the version, and returns it without surrounding spaces. */
  onApply: (version: string) => string;
  value: string;
}

/** A text field to override the app version that is sent with each request. */
export function ApiCustomVersionField({ value, onApply }: ApiCustomVersionFieldProps) {
  const [text, setText] = useState(value);
  const apply = () => setText(onApply(text));
  return (
    <View className="gap-1">
      <ThemedText type="comment">x-custom-version</ThemedText>
      <View className="flex-row items-center gap-2">
        <InputWithoutAutocorrect
          className="min-w-0 flex-1"
          aria-label="x-custom-version"
          placeholder="留空則不傳"
          value={text}
          onChangeText={setText}
          onSubmitEditing={apply}
        />
        <ActionButton label="應用" onPress={apply} />
      </View>
    </View>
  );
}

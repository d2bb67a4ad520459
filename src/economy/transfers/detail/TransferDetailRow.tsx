import { View } from 'react-native';
import { ThemedText } from '@/ui/kit';

export const TransferDetailRow = ({ label, value }: { label: string; value: string }) => (
  <View className="flex-row justify-between gap-4">
    <ThemedText type="moment" className="max-w-[42%] text-text/60">
      {label}
    </ThemedText>
    <ThemedText type="moment" selectable className="flex-1 text-right">
      {value}
    </ThemedText>
  </View>
);

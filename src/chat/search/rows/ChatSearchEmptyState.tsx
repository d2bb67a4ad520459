import { View } from 'react-native';
import { ThemedText } from '@/ui/kit';
import { NoSearchResultsIllustration } from '@/ui/illustrations';

/** A message in place of the list when there are no results. */
export const ChatSearchEmptyState = ({ message }: { message: string }) => (
  <View className="items-center px-8 pt-[100px]" role="status">
    <View className="h-[100px] w-[100px] items-center justify-center">
      <NoSearchResultsIllustration />
    </View>
    <ThemedText type="sm" className="mt-3 text-center text-text/70">
      {message}
    </ThemedText>
  </View>
);

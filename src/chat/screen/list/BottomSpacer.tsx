import { View } from 'react-native';
import { ThemedActivityIndicator } from '@/ui/kit';

interface BottomSpacerProps {
  /** The height of the area that the composer covers, in points. */
  space: number;
  /** Whether newer messages are loading. The row then shows a loading indicator. */
  isLoading: boolean;
}

/**
 * The row below the last message. Not the list's footer, because the list ignores its footer when it
 * aligns a short chat to the bottom.
 */
export const BottomSpacer = ({ space, isLoading }: BottomSpacerProps) => (
  <>
    {isLoading ? (
      <View className="h-11 items-center justify-center">
        <ThemedActivityIndicator size="small" variant="muted" />
      </View>
    ) : null}
    {/* Keep a minimum height, because the list does not render rows with a height of 0. */}
    <View style={{ height: Math.max(1, space) }} />
  </>
);

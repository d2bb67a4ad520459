import { View } from 'react-native';
import type { LocalMessage } from '@/model';
import { ThemedActivityIndicator } from '@/ui/kit';

/**
 * An extra row below the last message. A list that opens at its end shows the top of its last row.
 * If that row were a message taller than the screen, the end of the message would be out of view.
 */
export const LAST_ROW: LocalMessage = { id: 'end', role: 'system', content: '', createdAt: 0 };

interface LastRowProps {
  /** The height of the area that the composer covers, in points. */
  space: number;
  /** Whether newer messages are loading. */
  isLoading: boolean;
}

/**
 * Renders the extra row at the end. This is not the list's footer, because the list ignores the
 * footer when it aligns the messages of a short chat to the bottom.
 */
export const LastRow = ({ space, isLoading }: LastRowProps) => (
  <>
    {isLoading ? (
      <View className="h-11 items-center justify-center">
        <ThemedActivityIndicator size="small" variant="muted" />
      </View>
    ) : null}
    {/* The list does not render rows with a height of 0. */}
    <View style={{ height: Math.max(1, space) }} />
  </>
);

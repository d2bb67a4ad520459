import { View } from 'react-native';
import type { LocalMessage } from '@/model';
import { ThemedActivityIndicator } from '@/ui/kit';

/**
 * An extra row below the last message. When a chat opens, the list shows the top of its last row.
 * If this were a message that is taller than the screen, the end of the message would be out of
 * view.
 */
export const END_SPACER_ROW: LocalMessage = {
  id: 'end',
  role: 'system',
  content: '',
  createdAt: 0,
};

interface EndSpacerRowProps {
  /** The height of the area that the composer covers, in points. */
  space: number;
  /** Whether newer messages are loading. */
  isLoading: boolean;
}

/**
 * Renders the extra row below the last message. This is not the list's footer, because the list
 * ignores the footer when it aligns the messages of a short chat to the bottom.
 */
export const EndSpacerRow = ({ space, isLoading }: EndSpacerRowProps) => (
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

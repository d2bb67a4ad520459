import { View } from 'react-native';
import type { LocalMessage } from '@/model';
import { ThemedActivityIndicator } from '@/ui/kit';

/**
 * An extra row below the last message. When a chat opens, the list shows the top of its last row,
 * so without the extra row, the end of a long message would be out of view.
 */
export const FAKE_MESSAGE_FOR_BOTTOM_SPACER: LocalMessage = {
  id: 'end',
  role: 'system',
  content: '',
  createdAt: 0,
};

interface BottomSpacerProps {
  /** The height of the area that the composer covers, in points. */
  space: number;
  /** Whether newer messages are loading. The row then shows a loading indicator. */
  isLoading: boolean;
}

/**
 * Renders the extra row below the last message. Not the list's footer, because the list ignores its
 * footer when it aligns a short chat to the bottom.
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

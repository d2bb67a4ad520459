import { View } from 'react-native';
import type { LocalMessage } from '@/model';
import { ThemedActivityIndicator } from '@/ui/kit';

/**
 * Stands below the messages. A list that opens at its end begins at the top of its last row, and
 * the last message may be taller than the screen.
 */
export const LAST_ROW: LocalMessage = { id: 'end', role: 'system', content: '', createdAt: 0 };

interface LastRowProps {
  /** For what floats over the end of the list. */
  space: number;
  /** Newer messages are on their way. */
  isLoading: boolean;
}

/** A row, not the list's foot: the list counts its rows alone when it puts a short chat at its end. */
export const LastRow = ({ space, isLoading }: LastRowProps) => (
  <>
    {isLoading ? (
      <View className="h-11 items-center justify-center">
        <ThemedActivityIndicator size="small" variant="muted" />
      </View>
    ) : null}
    {/* The list leaves out rows without a height. */}
    <View style={{ height: Math.max(1, space) }} />
  </>
);

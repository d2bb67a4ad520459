import { View } from 'react-native';
import type { LocalMessage } from '@/model';

/**
 * Stands below the messages. A list that opens at its end begins at the top of its last row, and
 * the last message may be taller than the screen.
 */
export const LAST_ROW: LocalMessage = { id: 'end', role: 'system', content: '', createdAt: 0 };

/** The list leaves out rows without a height. */
export const LastRow = () => <View style={{ height: 1 }} />;

import type { FlashListRef } from '@shopify/flash-list';
import type { MessageListRow } from './messageRows';

export type MessageListRef = FlashListRef<MessageListRow>;

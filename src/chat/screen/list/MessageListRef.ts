import type { FlashListRef } from '@shopify/flash-list';
import type { LocalMessage } from '@/model';

export type MessageListRef = FlashListRef<LocalMessage>;

import type { FavoritesRequest } from '@/store/favorites';

export type FavoriteFilterKey = 'all' | 'text' | 'voice' | 'image' | 'transfer';

interface FilterTab {
  key: FavoriteFilterKey;
  label: string;
  /** The message type, as the server names it. If undefined, the list contains all types. */
  type?: FavoritesRequest['type'];
  /** The filter's name in analytics events. */
  content: string;
}

export const FILTER_TABS: readonly FilterTab[] = [
  { key: 'all', label: '全部', content: 'total' },
  { key: 'text', label: '文字', type: 'TEXT', content: 'text' },
  { key: 'voice', label: '语音', type: 'AUDIO', content: 'voice' },
  { key: 'image', label: '图片', type: 'IMAGE', content: 'image' },
  { key: 'transfer', label: '转账', type: 'TRANSFER', content: 'transfer' },
];

import type { LocalMessage } from '@/model';

/** The event handlers of the menu. A menu button is shown only if its handler is defined. */
export interface MessageMenuHandlers {
  onEdit?: () => void;
  onRecall?: () => void;
  onDelete?: () => void;
  onRetry?: () => void;
  onTranslate?: () => void;
  onUnTranslate?: () => void;
  onCopy?: () => void;
  onConvertToAudio?: () => void;
  onShowVoiceText?: () => void;
  onHideVoiceText?: () => void;
  onQuote?: () => void;
  onToggleFavorite?: () => void;
}

/** What the row of a message passes to its menu. */
export interface MessageMenuInput extends MessageMenuHandlers {
  /** The message type. If undefined, the message cannot be added to the favourites. */
  messageType?: string;
  isTranslated?: boolean;
}

/**
 * Everything that decides which buttons the menu shows: the input from the row, and the values that
 * the menu reads when it opens.
 */
export interface MessageMenuState extends MessageMenuInput {
  isFavorite: boolean;
  /** Whether the user's account may edit messages. */
  canEdit: boolean;
  /** Whether the message is new enough to be recalled. */
  canRecall: boolean;
  /** Whether the chat allows adding the message to the favourites. */
  canFavorite: boolean;
  syncStatus?: LocalMessage['syncStatus'];
}

const FAVORITABLE_MESSAGE_TYPES = [
  'text',
  'voice_message',
  'user_voice',
  'transfer',
  'user_image',
  'ai_image',
];

/**
 * Messages that exist only on this device cannot be added to the favourites, because the server
 * stores the favourites.
 */
const canAddToFavorites = ({
  canFavorite,
  messageType = '',
  syncStatus,
}: MessageMenuState): boolean =>
  canFavorite && FAVORITABLE_MESSAGE_TYPES.includes(messageType) && syncStatus !== 'local';

/** All buttons of the menu, in the order in which they are shown. */
const MENU_ENTRIES = [
  {
    key: 'edit',
    title: '编辑',
    analyticsName: 'edit',
    handler: 'onEdit',
    isOffered: ({ canEdit }: MessageMenuState) => canEdit,
  },
  {
    key: 'recall',
    title: '撤回',
    analyticsName: 'withdraw',
    handler: 'onRecall',
    isOffered: ({ canRecall }: MessageMenuState) => canRecall,
  },
  { key: 'delete', title: '删除', analyticsName: 'delete', handler: 'onDelete' },
  { key: 'regenerate', title: '重新生成', analyticsName: 'regenerate', handler: 'onRetry' },
  {
    key: 'cancel_translate',
    title: '取消翻译',
    analyticsName: 'translate_cancelled',
    handler: 'onUnTranslate',
    isOffered: ({ isTranslated = false }: MessageMenuState) => isTranslated,
  },
  {
    key: 'translate',
    title: '翻译',
    analyticsName: 'translate',
    handler: 'onTranslate',
    isOffered: ({ isTranslated }: MessageMenuState) => !isTranslated,
  },
  { key: 'copy', title: '复制', analyticsName: 'copy', handler: 'onCopy' },
  { key: 'to_voice', title: '转语音', analyticsName: 'to_voice', handler: 'onConvertToAudio' },
  {
    key: 'cancel_voice_text',
    title: '取消转文字',
    analyticsName: 'undo_to_text',
    handler: 'onHideVoiceText',
  },
  {
    key: 'voice_text',
    title: '转文字',
    analyticsName: 'to_text',
    handler: 'onShowVoiceText',
    isOffered: ({ onHideVoiceText }: MessageMenuState) => !onHideVoiceText,
  },
  { key: 'quote', title: '引用', analyticsName: 'quote', handler: 'onQuote' },
  {
    key: 'cancel_favorite',
    title: '取消收藏',
    analyticsName: 'collect_cancelled',
    handler: 'onToggleFavorite',
    isOffered: (state: MessageMenuState) => state.isFavorite && canAddToFavorites(state),
  },
  {
    key: 'favorite',
    title: '收藏',
    analyticsName: 'collect',
    handler: 'onToggleFavorite',
    isOffered: (state: MessageMenuState) => !state.isFavorite && canAddToFavorites(state),
  },
] as const satisfies readonly {
  key: string;
  title: string;
  analyticsName: string;
  handler: keyof MessageMenuHandlers;
  isOffered?: (state: MessageMenuState) => boolean;
}[];

export type MenuEntryKey = (typeof MENU_ENTRIES)[number]['key'];

export interface MessageMenuEntry {
  key: MenuEntryKey;
  /** The translation key of the button's label. */
  title: string;
  analyticsName: string;
  destructive: boolean;
  run: () => void;
}

export const getMenuEntries = (state: MessageMenuState): MessageMenuEntry[] =>
  MENU_ENTRIES.flatMap((entry) => {
    const run = state[entry.handler];
    if (!run || ('isOffered' in entry && !entry.isOffered(state))) return [];
    const { key, title, analyticsName } = entry;
    return [{ key, title, analyticsName, run, destructive: key === 'delete' }];
  });

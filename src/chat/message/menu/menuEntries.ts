import type { LocalMessage } from '@/model';

/** The handlers of the menu's entries. An entry is shown only if its handler is set. */
export interface MenuHandlers {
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

export interface MenuState extends MenuHandlers {
  /** The message type. If absent, the message cannot be added to the favorites. */
  messageType?: string;
  isTranslated?: boolean;
  isFavorite: boolean;
  /** Whether the user's account may edit messages. */
  canEdit: boolean;
  /** Whether the time for recalling the message has not run out. */
  canRecall: boolean;
  canFavorite?: boolean;
  syncStatus?: LocalMessage['syncStatus'];
}

const FAVORITE_KINDS = [
  'text',
  'voice_message',
  'user_voice',
  'transfer',
  'user_image',
  'ai_image',
];

/** The server stores the favorites, so messages that exist only on this device cannot be added. */
const canAddToFavorites = ({ canFavorite, messageType = '', syncStatus }: MenuState): boolean =>
  canFavorite !== false && FAVORITE_KINDS.includes(messageType) && syncStatus !== 'local';

/** All entries in the order of the menu. `report` is the entry's name in analytics. */
const MENU_ENTRIES = [
  {
    key: 'edit',
    title: '编辑',
    report: 'edit',
    handler: 'onEdit',
    isOffered: ({ canEdit }: MenuState) => canEdit,
  },
  {
    key: 'recall',
    title: '撤回',
    report: 'withdraw',
    handler: 'onRecall',
    isOffered: ({ canRecall }: MenuState) => canRecall,
  },
  { key: 'delete', title: '删除', report: 'delete', handler: 'onDelete' },
  { key: 'regenerate', title: '重新生成', report: 'regenerate', handler: 'onRetry' },
  {
    key: 'cancel_translate',
    title: '取消翻译',
    report: 'translate_cancelled',
    handler: 'onUnTranslate',
    isOffered: ({ isTranslated = false }: MenuState) => isTranslated,
  },
  {
    key: 'translate',
    title: '翻译',
    report: 'translate',
    handler: 'onTranslate',
    isOffered: ({ isTranslated }: MenuState) => !isTranslated,
  },
  { key: 'copy', title: '复制', report: 'copy', handler: 'onCopy' },
  { key: 'to_voice', title: '转语音', report: 'to_voice', handler: 'onConvertToAudio' },
  {
    key: 'cancel_voice_text',
    title: '取消转文字',
    report: 'undo_to_text',
    handler: 'onHideVoiceText',
  },
  {
    key: 'voice_text',
    title: '转文字',
    report: 'to_text',
    handler: 'onShowVoiceText',
    isOffered: ({ onHideVoiceText }: MenuState) => !onHideVoiceText,
  },
  { key: 'quote', title: '引用', report: 'quote', handler: 'onQuote' },
  {
    key: 'cancel_favorite',
    title: '取消收藏',
    report: 'collect_cancelled',
    handler: 'onToggleFavorite',
    isOffered: (state: MenuState) => state.isFavorite && canAddToFavorites(state),
  },
  {
    key: 'favorite',
    title: '收藏',
    report: 'collect',
    handler: 'onToggleFavorite',
    isOffered: (state: MenuState) => !state.isFavorite && canAddToFavorites(state),
  },
] as const satisfies readonly {
  key: string;
  title: string;
  report: string;
  handler: keyof MenuHandlers;
  isOffered?: (state: MenuState) => boolean;
}[];

export type MenuEntryKey = (typeof MENU_ENTRIES)[number]['key'];

export interface MessageMenuEntry {
  key: MenuEntryKey;
  /** The translation key of the label. */
  title: string;
  report: string;
  destructive: boolean;
  run: () => void;
}

/** Returns the entries that are available for the message. */
export const getMenuEntries = (state: MenuState): MessageMenuEntry[] =>
  MENU_ENTRIES.flatMap((entry) => {
    const run = state[entry.handler];
    if (!run || ('isOffered' in entry && !entry.isOffered(state))) return [];
    const { key, title, report } = entry;
    return [{ key, title, report, run, destructive: key === 'delete' }];
  });

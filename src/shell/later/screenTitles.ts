/**
 * The titles that `LoadingScreen` shows while the code of a screen is loading, by route. Only for
 * titles that are the same for every user. Keep the list short, because each title slows down the
 * app's start.
 */
export const SCREEN_TITLES: Record<string, string> = {
  '(tabs)/index': '消息',
  '(tabs)/discover-role': '角色广场',
  'more/assets': 'Pirra钱包',
  'more/bill': 'Pirra账单',
  'more/invite': '免费领Pirra',
  'more/favorites': '收藏',
  'more/preference': '聊天偏好设置',
  'setting/index': '更多',
  'chat/setting': '聊天设置',
  'chat/chat-bubble': '聊天气泡',
  'chat/read-receipt-style': '已读样式',
  'chat/response-settings': '回复设置',
};

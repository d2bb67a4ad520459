/** Actions that have a daily limit for each role. */
export type ActionKindWithDailyLimit = 'transfer' | 'tap' | 'recalled' | 'wx_post';

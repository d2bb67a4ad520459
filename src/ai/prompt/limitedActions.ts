/** Actions that have a daily limit for each role. */
export type RoleActionKindWithDailyLimit = 'transfer' | 'tap' | 'recalled' | 'wx_post';

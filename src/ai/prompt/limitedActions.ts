export type RoleActionKindWithDailyLimit = 'transfer' | 'tap' | 'recalled' | 'wx_post';

/** Actions that have a daily limit for each role. */
export type LimitedActionKind = 'transfer' | 'tap' | 'recalled' | 'wx_post';

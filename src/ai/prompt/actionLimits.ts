/** The kinds of action that a role may take only so many times a day. */
export type LimitedActionKind = 'transfer' | 'tap' | 'recalled' | 'wx_post';

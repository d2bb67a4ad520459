/** The tabs from left to right, with their routes and the translation keys of their titles. */
export const TABS = [
  { name: 'index', title: '消息' },
  { name: 'discover-role', title: '角色广场' },
  { name: 'moments', title: '动态' },
  { name: 'me', title: '我' },
] as const;

export type TabName = (typeof TABS)[number]['name'];

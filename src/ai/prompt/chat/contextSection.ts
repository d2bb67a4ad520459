import type { Contact, UserProfile } from '@/model';

interface PromptContext {
  contact: Partial<Contact>;
  profile?: Partial<UserProfile>;
  memories: string;
  userMoments: string;
  roleMoments: string;
  /** Only used when the role is also asked for thoughts. */
  tapSuffix?: string;
  isAsyncTurn: boolean;
}

const labelled = (fields: readonly [label: string, value: string | undefined, unit?: string][]) =>
  fields
    .filter(([, value]) => value)
    .map(([label, value, unit = '']) => `${label}：${value}${unit}`);

function describeRole({ contact, memories, isAsyncTurn, roleMoments, tapSuffix }: PromptContext) {
  const { name = '', gender, status = '', isBusy } = contact;
  return [
    '## 你的信息',
    `你是 ${name}${gender ? ` (${gender})` : ''}，当前状态：${status}${isBusy ? ' (忙碌)' : ''}`,
    ...(contact.creationMode === 'professional'
      ? labelled([
          ['年龄', contact.age],
          ['身高', contact.height, 'cm'],
          ['生日', contact.birthday],
          ['身份', contact.identity],
          ['外貌', contact.appearance],
          ['初遇设定', contact.firstMeeting],
        ])
      : []),
    ...labelled([
      ['角色设定', contact.aiPersona],
      ['表达风格', contact.speakingStyle],
      ['常用口头禅', contact.commonExpressions],
      ['记忆', memories],
    ]),
    ...(isAsyncTurn ? labelled([['你的动态', roleMoments]]) : []),
    ...(isAsyncTurn ? [tapSuffix ? `拍一拍后缀：${tapSuffix}` : '你还没有设置拍一拍后缀。'] : []),
  ];
}

function describeUser({ contact, profile, userMoments }: PromptContext): string[] {
  const { name = '', gender } = profile ?? {};
  const details = [
    ...(name || gender ? [`${name}${gender ? `\u00a0(${gender})` : ''}`] : []),
    ...labelled([
      ['设定', contact.myPersona],
      ['对方动态', userMoments],
    ]),
  ];
  return details.length > 0 ? ['', '## 对方信息', ...details] : [];
}

/** Describes the role and the user. */
export const buildContextSection = (context: PromptContext): string =>
  ['# 上下文', '', ...describeRole(context), ...describeUser(context)].join('\n');

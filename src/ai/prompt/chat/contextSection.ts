/*
 * Writes the part of the system prompt that tells the model who it plays and whom it talks to.
 * `buildRoleAndUserSection` joins the lines about the role with those about the user, in that
 * order. Both halves pass optional fields through the same filter, so missing facts leave no empty
 * labels behind.
 */
import type { Contact, UserProfile } from '@/model';

interface RoleAndUserInfo {
  contact: Partial<Contact>;
  profile?: Partial<UserProfile>;
  memories: string;
  userMoments: string;
  roleMoments: string;
  /**
   * The text that follows "X nudged Y" in the chat. Only set if the prompt lets the role change
   * this text.
   */
  tapSuffix?: string;
  isAsyncTurn: boolean;
}

/**
 * Drops undefined and empty values before it adds the unit, so a missing height does not leave a
 * lone `cm`. For example, `['身高', '180', 'cm']` becomes `身高：180cm`.
 */
const formatLabelledFields = (
  fields: readonly [label: string, value: string | undefined, unit?: string][],
) =>
  fields
    .filter(([, value]) => value)
    .map(([label, value, unit = '']) => `${label}：${value}${unit}`);

function describeRole(context: RoleAndUserInfo): string[] {
  const { contact, memories, isAsyncTurn, roleMoments, tapSuffix } = context;
  const { name = '', gender, status = '', isBusy } = contact;
  const genderNote = gender ? ` (${gender})` : '';
  const busyNote = isBusy ? ' (忙碌)' : '';
  const role = ['## 你的信息', `你是 ${name}${genderNote}，当前状态：${status}${busyNote}`];
  // These details appear only for roles made in this mode, even if other contacts have the fields
  // filled in. The persona fields below apply to both kinds.
  if (contact.creationMode === 'professional') {
    const details = formatLabelledFields([
      ['年龄', contact.age],
      ['身高', contact.height, 'cm'],
      ['生日', contact.birthday],
      ['身份', contact.identity],
      ['外貌', contact.appearance],
      ['初遇设定', contact.firstMeeting],
    ]);
    role.push(...details);
  }
  const persona = formatLabelledFields([
    ['角色设定', contact.aiPersona],
    ['表达风格', contact.speakingStyle],
    ['常用口头禅', contact.commonExpressions],
    ['记忆', memories],
  ]);
  role.push(...persona);
  if (isAsyncTurn) {
    role.push(...formatLabelledFields([['你的动态', roleMoments]]));
    // Not built with `formatLabelledFields`, because a missing suffix must be stated here instead
    // of skipped: in such a turn, the model may set one.
    role.push(tapSuffix ? `拍一拍后缀：${tapSuffix}` : '你还没有设置拍一拍后缀。');
  }
  return role;
}

function describeUser({ contact, profile, userMoments }: RoleAndUserInfo): string[] {
  const { name = '', gender } = profile ?? {};
  const details = formatLabelledFields([
    ['设定', contact.myPersona],
    ['对方动态', userMoments],
  ]);
  // The name goes before the other details. The character before the gender is a no-break space,
  // unlike in the role's line, so a text search with an ordinary space does not match it.
  if (name || gender) details.unshift(`${name}${gender ? `\u00a0(${gender})` : ''}`);
  // The leading empty string makes the blank line between the two halves. If nothing is known
  // about the user, the heading disappears too.
  return details.length > 0 ? ['', '## 对方信息', ...details] : [];
}

export const buildRoleAndUserSection = (context: RoleAndUserInfo): string =>
  ['# 上下文', '', ...describeRole(context), ...describeUser(context)].join('\n');

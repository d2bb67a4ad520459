import type { Contact } from '@/model';
import { isBotNotFoundError, isBotVersionConflictError } from './botErrors';
import {
  isChatBlocked,
  isRoleEditBlocked,
  resolveCreatorHomeBadgeLabel,
  reviewChangeToastKey,
  toContactListReviewLabel,
} from './reviewStatus';
import { mergeBotDetail, resolveBotDetailId, shouldRefreshBotSettings } from './sourceBot';

it.each([
  [{ reviewStatus: 'INITIAL_REVIEW_REJECTED' }, true, false, '未通过'],
  [{ reviewStatus: 'INITIAL_REVIEW_REJECTED', canChat: true }, false, false, '未通过'],
  [{ status: 'UPDATE_REVIEW_PENDING', canChat: false }, true, true, '审核中'],
  [{ reviewStatus: 'UPDATE_REVIEW_PENDING', canEdit: true }, false, false, '审核中'],
  [{ viewerStatus: 'IMPROVING' }, false, false, '创作者编辑中'],
  [{ viewerStatus: 'IMPROVING', roleType: 'CREATOR' }, false, false, undefined],
  [{ status: 'having lunch' }, false, false, undefined],
])('%j: chat blocked %s, edit blocked %s, label %s', (role, chat, edit, label) => {
  expect(isChatBlocked(role)).toBe(chat);
  expect(isRoleEditBlocked(role)).toBe(edit);
  expect(toContactListReviewLabel(role)).toBe(label);
});

it('for hidden roles, the badge shows a first review, but not the review of an update', () => {
  const badge = (reviewStatus: string) =>
    resolveCreatorHomeBadgeLabel({ reviewStatus, isPublic: false });
  expect(badge('INITIAL_REVIEW_PENDING')).toBe('审核中');
  expect(badge('UPDATE_REVIEW_REJECTED')).toBe('已隐藏');
});

it('shows a message only for a passed review', () => {
  expect(reviewChangeToastKey('INITIAL_REVIEW_REJECTED', 'ACTIVE')).toBe('角色审核已通过');
  expect(reviewChangeToastKey('ACTIVE', 'ACTIVE')).toBeUndefined();
  expect(reviewChangeToastKey(undefined, 'ACTIVE')).toBeUndefined();
});

it.each([
  [new Error('BotNotFound'), true],
  [Object.assign(new Error('x'), { cause: { code: 1212 } }), true],
  [Object.assign(new Error('x'), { response: { data: { message: 'BotChatNotFound' } } }), true],
  [Object.assign(new Error('x'), { response: undefined }), false],
  ['BotSettingVersionConflict', false],
  [undefined, false],
])('recognizes whether %o means a missing bot', (error, isMissing) => {
  expect(isBotNotFoundError(error)).toBe(isMissing);
  expect(isBotVersionConflictError(error)).toBe(false);
});

it('the source is the public role, or else the own bot of a professional role', () => {
  expect(resolveBotDetailId({ templateId: 't', serverId: 's' })).toBe('t');
  expect(resolveBotDetailId({ serverId: 's', creationMode: 'professional' })).toBe('s');
  expect(resolveBotDetailId({ serverId: 's', creationMode: 'basic' })).toBeUndefined();
});

it('updates the state from the source, and the persona only in the mode `settings`', () => {
  const role: Contact = { id: 'r', serverId: 's', name: 'old', settingVersion: 1, greeting: 'hi' };
  const bot: Contact = { id: 'b', serverId: 'b', name: 'new', settingVersion: 2, gender: 'male' };
  expect(shouldRefreshBotSettings(role, bot)).toBe(true);
  expect(shouldRefreshBotSettings(role, { settingVersion: 1 })).toBe(false);
  const common = { id: 'r', serverId: 's', settingVersion: 2, gender: 'male', greeting: 'hi' };
  expect(mergeBotDetail(role, bot, 'runtime')).toEqual({ ...common, name: 'old' });
  expect(mergeBotDetail(role, bot, 'settings')).toEqual({ ...common, name: 'new' });
});

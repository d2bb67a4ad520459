import '@/core/i18n';
import {
  ageHeightIssue,
  creatorNameAfterModeSwitch,
  getPersonaLengthIssue,
  hitFields,
  isDirty,
  issueMessage,
  requiredIssue,
  roleContent,
  stripHints,
  switchMode,
  type ModeratedField,
  type RoleEditorSettings,
} from '.';

const complete: RoleEditorSettings = {
  id: 'r',
  name: 'Noa',
  gender: 'female',
  creatorName: 'Paper Moon',
  creationMode: 'professional',
  age: '27',
  height: '168',
  birthday: '06-15',
  appearance: 'glasses',
  identity: 'botanist',
  aiPersona: 'kind',
  intro: 'works at night',
  speakingStyle: 'short',
  greeting: 'Tea?',
};

const t = (key: string, values: Record<string, unknown> = {}) =>
  key.replace(/\{\{(\w+)\}\}/g, (_, name: string) => String(values[name]));

const creation = { isCreate: true, agreedToTerms: true };

test.each<[Partial<RoleEditorSettings>, string | undefined, string | undefined]>([
  [{}, undefined, undefined],
  [{ name: ' ', gender: undefined }, 'role-name-empty', '请输入角色昵称'],
  [{ gender: undefined, creatorName: '' }, 'role-gender-required', '请选择角色性别'],
  [{ creatorName: '  ', age: '' }, 'role-creator-required', '请填写创作者'],
  [{ intro: ' ', greeting: '' }, 'role-intro-required', '请填写角色简介'],
  [{ age: '17' }, 'role-age-min', '年龄不得低于18岁'],
  [{ age: '018' }, undefined, undefined],
  [{ age: '1a', height: '170cm' }, 'role-age-invalid', '请输入正确的年龄'],
  [{ height: '170cm' }, 'role-height-invalid', '请输入正确的身高'],
])('the first issue of a professional role with %p is %s', (changes, toastId, message) => {
  const form = { settings: { ...complete, ...changes }, creationMode: 'professional' } as const;
  const issue = requiredIssue({ ...form, ...creation }) ?? ageHeightIssue(form);
  expect(issue?.toastId).toBe(toastId);
  expect(issue && issueMessage(issue, t)).toBe(message ?? null);
});

test('the terms are required only to create a professional role, and the age is checked only in that mode', () => {
  const form = { settings: { ...complete, age: '17' }, agreedToTerms: false };
  const issueOf = (creationMode: 'basic' | 'professional', isCreate: boolean) =>
    requiredIssue({ ...form, creationMode, isCreate })?.kind;
  expect(issueOf('professional', true)).toBe('terms_required');
  expect(issueOf('professional', false)).toBeUndefined();
  expect(issueOf('basic', true)).toBeUndefined();
  expect(ageHeightIssue({ ...form, creationMode: 'basic' })).toBeNull();
});

test('switching to basic merges the fields into the persona, and switching back restores them unless the user has edited the role', () => {
  const before = {
    ...complete,
    appearance: '',
    identity: ' ',
    intro: '',
    creatorWords: 'enjoy',
    firstMeeting: undefined,
  };
  const toBasic = switchMode({ settings: before, dirty: true }, 'basic');
  expect(toBasic.settings).toMatchObject({
    aiPersona: '年龄：27岁\n生日：6月15日\n身高：168cm\n角色设定：kind',
    creationMode: 'basic',
    age: '',
    creatorWords: '',
    speakingStyle: 'short',
  });

  expect(switchMode(toBasic, 'professional').settings).toEqual(before);
  const edited = switchMode({ ...toBasic, dirty: true }, 'professional').settings;
  expect(edited).toMatchObject({ aiPersona: toBasic.settings.aiPersona, creatorWords: '' });
});

test('a persona that a mode switch has made too long is reported', () => {
  const aiPersona = 'x'.repeat(20000);
  expect(getPersonaLengthIssue({ ...complete, aiPersona })).toBeNull();
  const { settings } = switchMode({ settings: { ...complete, aiPersona }, dirty: true }, 'basic');
  const issue = getPersonaLengthIssue(settings);
  expect(issue && issueMessage(issue, t)).toBe('角色设定超过20000字，请删减后重试');
});

test.each([
  ['Robin', 'Paper Moon'],
  ['Somebody', 'Somebody'],
  [' ', 'Paper Moon'],
])('when a basic role becomes professional, its creator "%s" becomes "%s"', (currentName, name) => {
  const nicknames = { userNickname: ' Robin ', creatorNickname: 'Paper Moon' };
  const change = { currentName, fromMode: 'basic', toMode: 'professional', ...nicknames } as const;
  expect(creatorNameAfterModeSwitch(change)).toBe(name);
});

test('refused words are removed from all texts except the name, and found in all fields', () => {
  const settings = { ...complete, name: 'ab', speakingStyle: 'xabyab', creatorName: 'an ab' };
  expect(stripHints(settings, ['ab'])).toEqual({
    ...settings,
    speakingStyle: 'xy',
    creatorName: 'an ',
  });
  const labels = new Proxy({} as Record<ModeratedField, string>, { get: (_, field) => field });
  expect(hitFields(settings, ['ab'], labels)).toEqual(['name', 'speakingStyle', 'creatorName']);
});

test('the text for moderation has a line for each field, even if the field is empty', () => {
  const lines = roleContent({ id: 'r', name: 'Noa' }).split('\n');
  expect(lines).toHaveLength(12);
  expect(lines.slice(0, 3)).toEqual(['当前角色信息：', '- 昵称：Noa', '- 人设设定：']);
});

test('a field that was filled in and emptied again counts as a change', () => {
  const baseline = { id: 'r', name: '' };
  expect(isDirty({ baseline, settings: { ...baseline } })).toBe(false);
  expect(isDirty({ baseline, settings: { ...baseline, intro: '' } })).toBe(true);
  expect(isDirty({})).toBe(false);
});

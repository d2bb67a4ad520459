import { updateServerClockOffset } from '@/core/api/serverTime';
import type { Contact, MomentItem, UserProfile } from '@/model';
import { getCallSystemPrompt } from '.';

const now = new Date(2026, 2, 10, 9, 5).getTime();
const DAY_MS = 24 * 60 * 60 * 1000;
beforeEach(() => jest.useFakeTimers({ now }));
afterEach(() => jest.useRealTimers());

const moment = (id: string, userId: string, daysAgo: number, more: Partial<MomentItem> = {}) => ({
  id,
  userId,
  content: id,
  createdAt: now - daysAgo * DAY_MS,
  likes: [],
  comments: [],
  visibility: 'public' as const,
  ...more,
});

const getContext = (prompt: string) => prompt.slice(prompt.indexOf('# 上下文'));

it('describes the role, the user and their recent moments', () => {
  const contact = {
    id: 'noa',
    name: 'Noa',
    gender: 'female',
    status: 'Drawing',
    isBusy: true,
    aiPersona: 'You draw ferns.',
    speakingStyle: 'Quiet.',
    commonExpressions: 'Mm',
    memoryList: [{ content: 'Lin has a cat' }],
    languageCode: 'en',
    myPersona: 'A neighbour',
  } satisfies Partial<Contact>;
  const profile: Partial<UserProfile> = { id: 'me', name: 'Lin', gender: 'other' };
  const comments = [
    { id: 'c', userId: 'noa', content: 'Two\nlines', createdAt: now },
    { id: 'd', userId: 'me', content: 'Not of Noa', createdAt: now },
  ];
  const moments = [
    moment('old', 'me', 4),
    moment('Rain', 'me', 1),
    moment('', 'noa', 0, { imageUnderstandResult: 'A fern', likes: ['noa', 'me'], comments }),
  ];
  const prompt = getCallSystemPrompt({ contact, profile, moments });
  expect(prompt).toMatch(/^你正在和Lin進行即時語音通話。\n## 核心要求\n[^]*英語/);
  expect(getContext(prompt)).toBe(`# 上下文

## 你的資訊
你是 Noa (female)，目前狀態：Drawing（忙碌）
角色設定：You draw ferns.
說話風格：平常使用英語。Quiet.
常用口頭禪：Mm
記憶：Lin has a cat
你的動態：
- [2026-03-10 09:05] （無文字）
  圖片內容：A fern
  按讚：Noa
  留言：Noa：Two
  lines

## 對方資訊
姓名：Lin
性別：other
角色設定：A neighbour
對方動態：
- [2026-03-09 09:05] Rain`);
});

it('uses Traditional Chinese if the role has no language, and leaves out missing details', () => {
  const prompt = getCallSystemPrompt({ contact: { name: 'Noa', status: 'Here' } });
  expect(prompt).toMatch(/和對方進行[^]*繁體中文/);
  expect(getContext(prompt)).toBe('# 上下文\n\n## 你的資訊\n你是 Noa，目前狀態：Here');
});

it('includes recent moments even if the clock of the device is ahead', () => {
  jest.setSystemTime(now + 5 * DAY_MS);
  const headers = { 'x-server-time': String(now) };
  updateServerClockOffset({ headers, config: { sentAt: Date.now() } } as never);
  const profile = { id: 'me', name: 'Lin' };
  const prompt = getCallSystemPrompt({ profile, moments: [moment('Rain', 'me', 1)] });
  expect(prompt).toContain('Rain');
});

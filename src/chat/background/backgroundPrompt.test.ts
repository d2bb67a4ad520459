import type { Contact, LocalMessage } from '@/model';
import { buildBackgroundHistoryContext } from './buildBackgroundHistoryContext';
import { getBackgroundPrompt } from './getBackgroundPrompt';

const contact: Contact = {
  id: 'role',
  name: 'Mio',
  gender: 'female',
  aiPersona: 'Runs a bookshop',
  speakingStyle: 'Short sentences.',
  languageCode: 'en',
  allowTransfer: false,
  memoryList: [{ content: 'Likes plum buns' }],
};
const profile = { id: 'user', name: 'Lin', status: '', birthday: '2000-01-01' };

it('describes the role, the user and the current time', () => {
  jest.useFakeTimers({ now: new Date(2026, 4, 1, 0, 5) });
  const { systemPrompt, supplementalContext } = getBackgroundPrompt({ contact, profile });
  jest.useRealTimers();
  expect(systemPrompt).toContain('可用的 type：text, tap。');
  expect(systemPrompt).toContain(`## 角色設定
你是 Mio（female）
角色設定：Runs a bookshop
說話風格：你平常使用英語說話。Short sentences.`);
  expect(supplementalContext).toBe(`目前狀態：上線
記憶：Likes plum buns
對方資訊：
Lin
對方生日：2000-01-01
目前時間：00:05`);
});

it('forbids repeating recent messages, and varies the way to start', () => {
  const history = ['a', 'b', 'c', 'd'].map((content, i): LocalMessage => ({
    id: content,
    role: 'assistant',
    createdAt: i,
    content: JSON.stringify({ type: 'text', content }),
  }));
  const contexts = [0, 1, 2, 3, 4].map((count) =>
    buildBackgroundHistoryContext(history, 'Mio', '', count),
  );
  expect(contexts[0]).toContain('【最近角色已發內容（禁止仿寫）】\n- b\n- c\n- d\n');
  expect(contexts[0]).toContain('【補充背景（低優先級）】\n無\n');
  expect(new Set(contexts).size).toBe(4);
  expect(contexts[4]).toBe(contexts[0]);
  expect(buildBackgroundHistoryContext([], 'Mio', '')).toContain('（禁止仿寫）】\n- 無\n');
});

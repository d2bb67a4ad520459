import { parsePromptEvaluationCase } from './parsePromptEvaluationCase';
import type { PromptEvaluationCase } from './PromptEvaluationCase';

/** Creates a small example case that can be run without changes. */
export const createPromptEvaluationCase = (
  id = `prompt-eval-${Date.now()}`,
  name = '新測試集',
): PromptEvaluationCase =>
  parsePromptEvaluationCase({
    id,
    name,
    description: '確認角色能自然承接使用者的最新訊息。',
    contact: {
      id: `${id}-role`,
      name: '小晴',
      aiPersona: '溫柔、細心，會先理解對方的情緒再回應。',
      speakingStyle: '自然簡短，不說教。',
      memoryList: [{ content: '對方最近工作比較忙。' }],
      memoryCount: 10,
      msgRange: [1, 3],
      stickersFrequency: 'never',
      pokeFrequency: 'never',
      momentFrequency: 'never',
      languageCode: 'zh-TW',
    },
    profile: { id: `${id}-user`, name: '測試使用者' },
    messages: [
      {
        role: 'assistant',
        content: JSON.stringify({ type: 'text', content: '今天過得怎麼樣？' }),
      },
      { role: 'user', content: '有點累，今天一直在趕工作。' },
    ],
  });

export const getDefaultPromptEvaluationCases = (): PromptEvaluationCase[] => [
  createPromptEvaluationCase('prompt-eval-basic-chat', '基礎對話'),
];

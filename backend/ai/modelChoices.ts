import { createAuthenticatedRoute } from '../http/route';
import type { Route } from '../http/route';

/**
 * The models that users can choose, with the price of a reply in Pirra (the app's currency). The
 * default model "auto" is not in this list, and costs 1 Pirra.
 */
const MODEL_CHOICES = [
  {
    routingKey: 'warm',
    cost: 2,
    tags: ['Recommended', 'Human-like'],
    en: { displayName: 'Warm', description: 'Listens closely and remembers what matters to you' },
    'zh-TW': { displayName: '暖心', description: '細膩傾聽，記得你在意的事' },
  },
  {
    routingKey: 'vivid',
    cost: 3,
    tags: ['Stable'],
    en: { displayName: 'Vivid', description: 'Lively scenes and longer replies for stories' },
    'zh-TW': { displayName: '生動', description: '畫面鮮明、篇幅更長，適合說故事' },
  },
];

export const getModelPricePerReply = (routingKey: string): number =>
  MODEL_CHOICES.find((choice) => choice.routingKey === routingKey)?.cost ?? 1;

export const createModelChoiceRoutes = (): Route[] => [
  createAuthenticatedRoute('GET', '/v1/llm/routing-mappings', ({ query }) => {
    const locale = query.get('locale') === 'zh-TW' ? 'zh-TW' : 'en';
    return MODEL_CHOICES.map(({ routingKey, cost, tags, ...texts }, index) => ({
      routingKey,
      cost,
      tags,
      ...texts[locale],
      displayOrder: index + 1,
      enabled: true,
      version: '1.0.0',
    }));
  }),
];

export type ModelTagLook = 'filled' | 'tinted' | 'muted';

interface ModelTagKind {
  /** A key for translation. */
  label: string;
  look: ModelTagLook;
}

/** Tags as the backend writes them, in one language or another. */
const KINDS: readonly (readonly [texts: readonly string[], kind: ModelTagKind])[] = [
  [['推荐', '推薦', 'recommend', 'recommended'], { label: '推荐', look: 'filled' }],
  [['拟人感', 'human-like'], { label: '拟人感', look: 'tinted' }],
  [['稳定', 'stable'], { label: '稳定', look: 'tinted' }],
  [
    ['beta', 'beta测试', 'beta測試', 'beta 測試', 'beta test', 'beta testing'],
    { label: 'beta', look: 'muted' },
  ],
  [['测试', '測試', 'test'], { label: '测试', look: 'tinted' }],
  [
    ['测试优惠中', '測試優惠中', '測試優惠進行中', 'test offer', 'promo testing', 'discount'],
    { label: '测试优惠中', look: 'tinted' },
  ],
];

export function getModelTagKind(tag: string): ModelTagKind {
  const text = tag.trim().toLowerCase();
  return KINDS.find(([texts]) => texts.includes(text))?.[1] ?? { label: tag, look: 'tinted' };
}

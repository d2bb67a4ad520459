export type ModelTagVariant = 'filled' | 'tinted' | 'muted';

interface ModelTagStyle {
  /** The translation key of the tag's text. */
  label: string;
  variant: ModelTagVariant;
}

/**
 * Maps the texts of tags from the server to the tags that the app shows. The server uses several
 * texts for the same tag. All texts are in lower case.
 */
const MODEL_TAG_STYLES: readonly (readonly [texts: readonly string[], kind: ModelTagStyle])[] = [
  [['推荐', '推薦', 'recommend', 'recommended'], { label: '推荐', variant: 'filled' }],
  [['拟人感', 'human-like'], { label: '拟人感', variant: 'tinted' }],
  [['稳定', 'stable'], { label: '稳定', variant: 'tinted' }],
  [
    ['beta', 'beta测试', 'beta測試', 'beta 測試', 'beta test', 'beta testing'],
    { label: 'beta', variant: 'muted' },
  ],
  [['测试', '測試', 'test'], { label: '测试', variant: 'tinted' }],
  [
    ['测试优惠中', '測試優惠中', '測試優惠進行中', 'test offer', 'promo testing', 'discount'],
    { label: '测试优惠中', variant: 'tinted' },
  ],
];

export function getModelTagStyle(tag: string): ModelTagStyle {
  const text = tag.trim().toLowerCase();
  return (
    MODEL_TAG_STYLES.find(([texts]) => texts.includes(text))?.[1] ?? {
      label: tag,
      variant: 'tinted',
    }
  );
}

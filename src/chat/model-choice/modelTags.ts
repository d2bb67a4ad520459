export type ModelTagVariant = 'filled' | 'tinted' | 'muted';

interface AiModelTagAppearance {
  /** The translation key of the tag's text. */
  label: string;
  variant: ModelTagVariant;
}

/**
 * Maps the texts of tags from the server to the tags that the app shows. The server uses several
 * texts for the same tag. All texts are in lower case.
 */
const TAG_SYNONYMS_AND_APPEARANCES: readonly (readonly [
  texts: readonly string[],
  kind: AiModelTagAppearance,
])[] = [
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

export function getAiModelTagAppearance(tag: string): AiModelTagAppearance {
  const text = tag.trim().toLowerCase();
  return (
    TAG_SYNONYMS_AND_APPEARANCES.find(([texts]) => texts.includes(text))?.[1] ?? {
      label: tag,
      variant: 'tinted',
    }
  );
}

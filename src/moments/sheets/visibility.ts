import { i18n } from '@/core/i18n';
import type { MomentVisibility } from '@/model';
import type { MomentGlyphName } from '@/ui/icons';

interface VisibilityOption {
  value: MomentVisibility;
  text: string;
  icon: MomentGlyphName;
  description: string;
}

export const visibilityConfig: readonly VisibilityOption[] = [
  { value: 'public', text: '公开', icon: 'globe', description: '所有人都可以看到' },
  { value: 'selected', text: '部分可见', icon: 'people', description: '选择的好友可以看到' },
  { value: 'private', text: '仅自己可见', icon: 'lock', description: '仅自己可以看到' },
];

/** Returns the label that says who can see a post. `count` is the number of chosen friends. */
export function getVisibilityText(value: MomentVisibility, count = 0): string {
  if (value === 'selected' && count > 0) return i18n.t('部分可见 ({{count}}人)', { count });
  return i18n.t(visibilityConfig.find((option) => option.value === value)?.text ?? '');
}

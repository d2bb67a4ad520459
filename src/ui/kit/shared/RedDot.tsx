import { View } from 'react-native';
import { cn } from '@/core/app';
import { redDotAtom, useAtomValue } from '@/core/state';

const MARKED_FEATURES = [
  'response_settings',
  'topic_chat_button',
  'model_settings',
  'gift_shop',
  'community',
] as const;

export type RedDotType = (typeof MARKED_FEATURES)[number];

/**
 * Marks new features until the user has opened them. With several types, the dot stays until all
 * have been opened.
 */
export function RedDot({
  type,
  className,
}: {
  type: RedDotType | RedDotType[];
  className?: string;
}) {
  const seen = useAtomValue(redDotAtom);
  const types = [type].flat();
  const hasNews = MARKED_FEATURES.some((known) => types.includes(known) && seen[known] !== true);
  return hasNews ? <View className={cn('h-2 w-2 rounded-full bg-danger', className)} /> : null;
}

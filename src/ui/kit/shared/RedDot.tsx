import { View } from 'react-native';
import { cn } from '@/core/app';
import { redDotAtom, useAtomValue } from '@/core/state';

const NEW_FEATURES = [
  'response_settings',
  'topic_chat_button',
  'model_settings',
  'gift_shop',
  'community',
] as const;

export type RedDotType = (typeof NEW_FEATURES)[number];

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
  const hasUnseenFeature = NEW_FEATURES.some(
    (feature) => types.includes(feature) && seen[feature] !== true,
  );
  return hasUnseenFeature ? (
    <View className={cn('h-2 w-2 rounded-full bg-danger', className)} />
  ) : null;
}

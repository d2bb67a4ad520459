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

export type NewFeature = (typeof NEW_FEATURES)[number];

/**
 * A red dot that marks a new feature until the user has opened it. With several types, the dot
 * stays until the user has opened all of these features.
 */
export function RedDot({
  type,
  className,
}: {
  type: NewFeature | NewFeature[];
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

import { View } from 'react-native';
import { cn } from '@/core/app';
import { redDotAtom, useAtomValue } from '@/core/state';

const FEATURES_WITH_RED_DOT = [
  'response_settings',
  'topic_chat_button',
  'model_settings',
  'gift_shop',
  'community',
] as const;

export type FeatureWithRedDot = (typeof FEATURES_WITH_RED_DOT)[number];

/**
 * A red dot that marks a new feature until the user has opened it. With several types, the dot
 * stays until the user has opened all of these features.
 */
export function RedDot({
  type,
  className,
}: {
  type: FeatureWithRedDot | FeatureWithRedDot[];
  className?: string;
}) {
  const seen = useAtomValue(redDotAtom);
  const types = [type].flat();
  const hasUnseenFeature = FEATURES_WITH_RED_DOT.some(
    (feature) => types.includes(feature) && seen[feature] !== true,
  );
  return hasUnseenFeature ? (
    <View className={cn('h-2 w-2 rounded-full bg-danger', className)} />
  ) : null;
}

import { View } from 'react-native';
import Animated, { useReducedMotion, type CSSAnimationKeyframes } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { PickedRole } from '@/model';
import { GradientButton } from '@/ui/kit';
import { PickedAvatar } from './FriendRow';

const MOST_FACES = 5;
/** Each face covers a little of the one before it. */
const STEP = 32;
const FACE = 40;
const MOTION_MS = 180;
const POP_IN: CSSAnimationKeyframes = {
  from: { opacity: 0, transform: [{ scale: 0.6 }] },
  to: { opacity: 1, transform: [{ scale: 1 }] },
};

/** A new face pops in, and the others glide together when one goes. */
function Faces({ friends }: { friends: readonly PickedRole[] }) {
  const duration = useReducedMotion() ? 0 : MOTION_MS;
  return (
    <View style={{ height: FACE, width: friends.length ? FACE + STEP * (friends.length - 1) : 0 }}>
      {friends.map((friend, index) => (
        <Animated.View
          key={friend.id}
          style={{
            position: 'absolute',
            left: index * STEP,
            animationName: POP_IN,
            animationDuration: duration,
            animationTimingFunction: 'ease-out',
            transitionProperty: 'left',
            transitionDuration: duration,
          }}
        >
          <View className="rounded-full border-2 border-surface">
            <PickedAvatar friend={friend} />
          </View>
        </Animated.View>
      ))}
    </View>
  );
}

interface FriendSelectorFooterProps {
  faces: readonly PickedRole[];
  current: number;
  max: number;
  disabled: boolean;
  embedded: boolean;
  buttonTestID: string;
  onConfirm: () => void;
}

/** Who is chosen so far, and the way on. */
export function FriendSelectorFooter({
  faces,
  current,
  max,
  disabled,
  embedded,
  buttonTestID,
  onConfirm,
}: FriendSelectorFooterProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  return (
    <View
      className={cn(
        'w-full flex-row items-center justify-between gap-3 bg-surface px-4 pt-3',
        !embedded && 'rounded-t-3xl shadow-[0_-6px_24px_rgba(90,45,60,0.06)]',
      )}
      style={{ paddingBottom: embedded ? 12 : bottom + 10 }}
    >
      <Faces friends={faces.slice(0, MOST_FACES)} />
      <GradientButton
        text={t('确定 ({{current}}/{{max}})', { current, max })}
        disabled={disabled}
        testID={buttonTestID}
        className="h-12 min-w-0 shrink basis-32 px-3 py-0"
        textClassName="text-[16px]"
        onPress={onConfirm}
      />
    </View>
  );
}

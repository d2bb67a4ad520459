import { View } from 'react-native';
import Animated, { useReducedMotion, type CSSAnimationKeyframes } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { RoleSummary } from '@/model';
import { GradientButton } from '@/ui/kit';
import type { RolePickerAppearance } from './RolePickerList';
import { RolePickerAvatar } from './RolePickerRow';

const MAX_AVATARS = 5;
/**
 * The distance between the left edges of two avatars, in points. Smaller than `AVATAR_SIZE`, so
 * that the avatars overlap a little.
 */
const AVATAR_DISTANCE = 32;
const AVATAR_SIZE = 40;
const ANIMATION_MS = 180;
const POP_IN_ANIMATION: CSSAnimationKeyframes = {
  from: { opacity: 0, transform: [{ scale: 0.6 }] },
  to: { opacity: 1, transform: [{ scale: 1 }] },
};

/** Shows the avatars of the selected roles, and animates them when the selection changes. */
function SelectedAvatars({ roles }: { roles: readonly RoleSummary[] }) {
  const duration = useReducedMotion() ? 0 : ANIMATION_MS;
  return (
    <View
      style={{
        height: AVATAR_SIZE,
        width: roles.length ? AVATAR_SIZE + AVATAR_DISTANCE * (roles.length - 1) : 0,
      }}
    >
      {roles.map((role, index) => (
        <Animated.View
          key={role.id}
          style={{
            position: 'absolute',
            left: index * AVATAR_DISTANCE,
            animationName: POP_IN_ANIMATION,
            animationDuration: duration,
            animationTimingFunction: 'ease-out',
            transitionProperty: 'left',
            transitionDuration: duration,
          }}
        >
          <View className="rounded-full border-2 border-surface">
            <RolePickerAvatar role={role} />
          </View>
        </Animated.View>
      ))}
    </View>
  );
}

interface RolePickerFooterProps {
  selectedRoles: readonly RoleSummary[];
  maxSelected: number;
  disabled: boolean;
  variant: RolePickerAppearance['variant'];
  buttonTestID: string;
  onConfirm: () => void;
}

export function RolePickerFooter({
  selectedRoles,
  maxSelected,
  disabled,
  variant,
  buttonTestID,
  onConfirm,
}: RolePickerFooterProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const isPage = variant === 'page';
  return (
    <View
      className={cn(
        'w-full flex-row items-center justify-between gap-3 bg-surface px-4 pt-3',
        isPage && 'rounded-t-3xl shadow-[0_-6px_24px_rgba(90,45,60,0.06)]',
      )}
      style={{ paddingBottom: isPage ? bottom + 10 : 12 }}
    >
      <SelectedAvatars roles={selectedRoles.slice(0, MAX_AVATARS)} />
      <GradientButton
        text={t('确定 ({{current}}/{{max}})', { current: selectedRoles.length, max: maxSelected })}
        disabled={disabled}
        testID={buttonTestID}
        className="h-12 min-w-0 shrink basis-32 px-3 py-0"
        textClassName="text-[16px]"
        onPress={onConfirm}
      />
    </View>
  );
}

import { memo } from 'react';
import { Pressable, Text, View } from 'react-native';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { RoleSummary } from '@/model';
import { Avatar } from '@/ui/kit';
import { EveryoneAvatar } from './EveryoneAvatar';
import { EVERYONE_ID } from './toggleFriend';

interface RolePickerRowProps {
  role: RoleSummary;
  isSelected: boolean;
  height: number;
  testID: string;
  /** Whether this is the first row of its section. The rows of a section form one card. */
  isFirst: boolean;
  isLast: boolean;
  /**
   * Whether to use the muted card colour. Needed in bottom sheets, whose background has the usual
   * card colour.
   */
  isMuted: boolean;
  onToggle: (role: RoleSummary) => void;
}

const CheckMark = ({ isSelected }: { isSelected: boolean }) => (
  <View
    className={cn(
      'h-[18px] w-[18px] items-center justify-center rounded-full border-[1.5px]',
      isSelected ? 'border-primary' : 'border-text-muted/60',
    )}
  >
    {isSelected ? <View className="h-2.5 w-2.5 rounded-full bg-primary" /> : null}
  </View>
);

export const RolePickerAvatar = ({ role: { id, avatar, name } }: { role: RoleSummary }) =>
  id === EVERYONE_ID ? <EveryoneAvatar /> : <Avatar uri={avatar} name={name} />;

/** A row with the avatar and name of a role, and a check mark if it is selected. */
export const RolePickerRow = memo(function RolePickerRow({
  role,
  isSelected,
  height,
  testID,
  isFirst,
  isLast,
  isMuted,
  onToggle,
}: RolePickerRowProps) {
  const { t } = useTranslation();
  const name = role.id === EVERYONE_ID ? t('所有人') : role.name;
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={name}
      aria-checked={isSelected}
      testID={testID}
      style={{ height }}
      className={cn(
        'ml-4 mr-[26px] flex-row items-center overflow-hidden pl-4 focus-visible:-outline-offset-2',
        isMuted ? 'bg-surface-muted' : 'bg-surface',
        isFirst && 'rounded-t-[20px]',
        isLast && 'rounded-b-[20px]',
      )}
      onPress={() => onToggle(role)}
    >
      <CheckMark isSelected={isSelected} />
      <View className="mx-3">
        <RolePickerAvatar role={role} />
      </View>
      <View
        className={cn(
          'mr-4 h-full shrink grow basis-0 justify-center',
          !isLast && 'border-b border-text/10',
        )}
      >
        <Text
          numberOfLines={1}
          maxFontSizeMultiplier={2.5}
          className="text-[16px] leading-6 text-text"
        >
          {name}
        </Text>
      </View>
    </Pressable>
  );
});

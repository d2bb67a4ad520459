import { router } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { cn } from '@/core/app';
import { tempSelectedFriendsAtom, useAtomValue } from '@/core/state';
import type { MomentVisibility } from '@/model';
import { Arrow, MomentGlyph, TickIcon } from '@/ui/icons';
import { Button, SheetInModal } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { getVisibilityText, visibilityConfig } from './visibility';

type VisibilityOption = (typeof visibilityConfig)[number];

interface OptionRowProps {
  option: VisibilityOption;
  label: string;
  isChosen: boolean;
  onPress: () => void;
}

function OptionRow({ option, label, isChosen, onPress }: OptionRowProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const opensFriendList = option.value === 'selected';
  return (
    <Button
      accessibilityRole="radio"
      aria-checked={isChosen}
      className={cn(
        'min-h-16 w-full flex-row items-center justify-start gap-3 rounded-2xl px-4 py-2.5',
        isChosen && 'bg-primary/10',
      )}
      onPress={onPress}
    >
      <MomentGlyph
        name={option.icon}
        color={rgbToHex(colors[isChosen ? 'primary' : 'textMuted'])}
      />
      <View className="min-w-0 flex-1">
        <View className="flex-row items-center gap-1">
          <Text
            className={cn('text-[16px] leading-[22px]', isChosen ? 'text-primary' : 'text-text')}
          >
            {label}
          </Text>
          {opensFriendList ? <Arrow size={16} color={rgbToHex(colors.textMuted)} /> : null}
        </View>
        <Text className="text-[13px] leading-[18px] text-text/70">{t(option.description)}</Text>
      </View>
      {isChosen ? <TickIcon size={20} /> : null}
    </Button>
  );
}

/**
 * Returns the option to mark as chosen. "selected" (visible to selected friends) only counts with at
 * least one friend. If the user has pressed "selected", but returned from the list of friends without
 * a selection, the post keeps its current visibility.
 */
function getChosenVisibility(
  pressedOption: MomentVisibility | undefined,
  friendCount: number,
  currentVisibility: MomentVisibility,
): MomentVisibility {
  if (pressedOption && pressedOption !== 'selected') return pressedOption;
  return friendCount > 0 ? 'selected' : currentVisibility;
}

interface VisibilityPickerProps {
  currentVisibility: MomentVisibility;
  onConfirm: (value: MomentVisibility) => void;
}

function VisibilityPicker({ currentVisibility, onConfirm }: VisibilityPickerProps) {
  const { t } = useTranslation();
  const friendCount = useAtomValue(tempSelectedFriendsAtom).length;
  const [pressedOption, setPressedOption] = useState<MomentVisibility>();
  const choice = getChosenVisibility(pressedOption, friendCount, currentVisibility);
  return (
    <>
      <View accessibilityRole="radiogroup" className="w-full gap-1 pb-5">
        {visibilityConfig.map((option) => (
          <OptionRow
            key={option.value}
            option={option}
            label={getVisibilityText(option.value, friendCount)}
            isChosen={option.value === choice}
            onPress={() => {
              setPressedOption(option.value);
              if (option.value === 'selected') router.push('/moments/friends-selection');
            }}
          />
        ))}
      </View>
      <Button variant="confirm" text={t('确定')} onPress={() => onConfirm(choice)} />
    </>
  );
}

interface VisibilityOptionsModalProps {
  show: boolean;
  onClose: () => void;
  onConfirm: (value: MomentVisibility) => void;
  currentVisibility: MomentVisibility;
}

/**
 * Lets the user choose who can see a post. The user selects the friends on another screen, so they
 * are in `tempSelectedFriendsAtom`. `openVisibilitySheet` sets this atom, and `MomentActionSheets`
 * clears it when the sheet closes.
 */
export function VisibilityOptionsModal({
  show,
  onClose,
  onConfirm,
  currentVisibility,
}: VisibilityOptionsModalProps) {
  const { t } = useTranslation();
  return (
    <SheetInModal show={show} onClose={onClose} title={t('选择可见范围')}>
      <VisibilityPicker currentVisibility={currentVisibility} onConfirm={onConfirm} />
    </SheetInModal>
  );
}

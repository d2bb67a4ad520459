import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, Text, View } from 'react-native';
import { cn } from '@/core/app';
import type { UserProfile } from '@/model';
import { Female, FemaleNonSelected, Male, MaleNonSelected } from '@/ui/icons';

type Gender = UserProfile['gender'];

function GenderOption({
  label,
  isChosen,
  onPress,
  children,
}: {
  label: string;
  isChosen: boolean;
  onPress: () => void;
  children: ReactNode;
}) {
  return (
    <Pressable
      accessibilityRole="radio"
      accessibilityLabel={label}
      aria-checked={isChosen}
      onPress={onPress}
      className="items-center gap-2 rounded-3xl"
    >
      <View
        className={cn(
          'rounded-full border-2 p-1',
          isChosen ? 'border-primary' : 'border-transparent',
        )}
      >
        {children}
      </View>
      <Text
        className={cn(
          'text-[16px] leading-6',
          isChosen ? 'font-semibold text-text' : 'text-text/70',
        )}
      >
        {label}
      </Text>
    </Pressable>
  );
}

/** Two portraits, one for each gender. Only the selected one is coloured. */
export function GenderChoice({
  value,
  onChoose,
}: {
  value: Gender;
  onChoose: (gender: 'male' | 'female') => void;
}) {
  const { t } = useTranslation();
  const isMale = value === 'male';
  const isFemale = value === 'female';
  return (
    <View
      role="radiogroup"
      aria-label={t('性别')}
      className="w-full flex-row items-start justify-center gap-8"
    >
      <GenderOption label={t('男生')} isChosen={isMale} onPress={() => onChoose('male')}>
        {isMale ? <Male /> : <MaleNonSelected />}
      </GenderOption>
      <GenderOption label={t('女生')} isChosen={isFemale} onPress={() => onChoose('female')}>
        {isFemale ? <Female /> : <FemaleNonSelected />}
      </GenderOption>
    </View>
  );
}

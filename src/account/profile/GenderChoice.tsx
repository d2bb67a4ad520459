import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, Text, View } from 'react-native';
import { cn } from '@/core/app';
import type { UserProfile } from '@/model';
import { Female, FemaleNonSelected, Male, MaleNonSelected } from '@/ui/icons';

type Gender = UserProfile['gender'];

function Portrait({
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

/** Two portraits, of which the chosen one has colour and a ring. */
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
      <Portrait label={t('男生')} isChosen={isMale} onPress={() => onChoose('male')}>
        {isMale ? <Male /> : <MaleNonSelected />}
      </Portrait>
      <Portrait label={t('女生')} isChosen={isFemale} onPress={() => onChoose('female')}>
        {isFemale ? <Female /> : <FemaleNonSelected />}
      </Portrait>
    </View>
  );
}

import { useTranslation } from 'react-i18next';
import { Pressable, Text, View } from 'react-native';
import { cn } from '@/core/app';
import type { ReferralSourceOption } from './referralSourceOptions';

interface ReferralSourceChipsProps {
  options: ReferralSourceOption[];
  chosen?: ReferralSourceOption;
  onChoose: (option: ReferralSourceOption) => void;
}

/** Lets a new user select how they heard about the app. */
export function ReferralSourceChips({ options, chosen, onChoose }: ReferralSourceChipsProps) {
  const { t } = useTranslation();
  return (
    <View
      role="radiogroup"
      aria-label={t('你是从何得知ombrin的？')}
      className="mt-5 flex-row flex-wrap justify-center gap-2.5"
    >
      {options.map((option) => {
        const { value, text, Icon } = option;
        const isChosen = option === chosen;
        return (
          <Pressable
            key={value}
            accessibilityRole="radio"
            aria-checked={isChosen}
            onPress={() => onChoose(option)}
            className={cn(
              'min-h-11 flex-row items-center gap-[7px] rounded-full px-4',
              isChosen ? 'bg-primary' : 'bg-surface',
            )}
          >
            <Icon isSelected={isChosen} />
            <Text
              className={cn(
                'text-[15px] leading-5',
                isChosen ? 'font-medium text-white' : 'text-text/75',
              )}
            >
              {t(text)}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}

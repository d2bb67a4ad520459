import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Path } from 'react-native-svg';
import { cn } from '@/core/app';
import { Icon, type SquareIconProps } from '@/ui/icons/Icon';
import { getModelTagStyle, type ModelTagVariant } from './modelTags';

function SparklesIcon({ size = 10, color = 'white' }: SquareIconProps) {
  return (
    <Icon width={size} view={[10, 10]}>
      <Path
        d="M4 1.6C4.3 4 5 4.7 7.4 5 5 5.3 4.3 6 4 8.4 3.7 6 3 5.3.6 5 3 4.7 3.7 4 4 1.6zM8 .4C8.1 1.5 8.5 1.9 9.6 2 8.5 2.1 8.1 2.5 8 3.6 7.9 2.5 7.5 2.1 6.4 2 7.5 1.9 7.9 1.5 8 .4z"
        fill={color ?? 'white'}
      />
    </Icon>
  );
}

const VARIANT_CLASSES: Record<ModelTagVariant, string> = {
  filled: 'bg-primary',
  tinted: 'bg-primary/20',
  muted: 'bg-text/10',
};

/** A label on an AI model, such as "recommended" or "beta". */
export function ModelTag({ tag }: { tag: string }) {
  const { t } = useTranslation();
  const { label, variant } = getModelTagStyle(tag);
  const isFilled = variant === 'filled';
  return (
    <View
      className={cn(
        'min-h-5 flex-row items-center gap-1 rounded-full px-2',
        VARIANT_CLASSES[variant],
      )}
    >
      {isFilled ? <SparklesIcon /> : null}
      <Text
        numberOfLines={1}
        className={cn('text-[11px] leading-[14px] text-text', isFilled && 'font-medium text-white')}
      >
        {t(label)}
      </Text>
    </View>
  );
}

/*
 * Shows the button that switches a long text between its shortened and whole form. It keeps no
 * state, so after `onPress` the parent must pass the new `isExpanded`, which picks the label and
 * the arrow's direction.
 */
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Arrow } from '@/ui/icons';
import { Button } from '@/ui/kit';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';

interface ExpandButtonProps {
  isExpanded: boolean;
  onPress: () => void;
}

export function ExpandButton({ isExpanded, onPress }: ExpandButtonProps) {
  const { t } = useTranslation();
  const { lineSecondary } = FIGMA_COLOR_TOKENS[useTheme().colorScheme];
  // Also the accessibility label, so what is read aloud matches what is seen.
  const text = t(isExpanded ? '收起' : '展开');
  return (
    <Button
      accessibilityLabel={text}
      hitSlop={8}
      onPress={onPress}
      className="touch-target mt-2 min-h-[22px] gap-1 self-end overflow-visible"
    >
      <Text className="text-[13px] leading-[22px]" style={{ color: lineSecondary }}>
        {text}
      </Text>
      <Arrow size={14} rotation={isExpanded ? -90 : 90} color={lineSecondary} />
    </Button>
  );
}

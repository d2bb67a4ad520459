/*
 * Renders the statement and its round tick as one large button with the role of a checkbox. It has
 * no state of its own: a press only calls `onToggle`, and the tick changes when the parent passes
 * a new `isAgreed`.
 */
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { TickIcon } from '@/ui/icons';
import { Button, ThemedText } from '@/ui/kit';

interface CreatorTermsCheckboxProps {
  isAgreed: boolean;
  onToggle: () => void;
}

/** The statement to which the user must agree to create a role in `professional` mode. */
export function CreatorTermsCheckbox({ isAgreed, onToggle }: CreatorTermsCheckboxProps) {
  const { t } = useTranslation();
  // Serves as both the visible text and the accessibility label, so that a screen reader announces
  // exactly what the user agrees to.
  const statement = t('创作角色即表示：您确认您的创作没有侵犯任何智慧财产权，也没有违反任何法律。');
  return (
    <Button
      accessibilityRole="checkbox"
      aria-checked={isAgreed}
      accessibilityLabel={statement}
      className="mt-3 min-h-11 flex-row items-start justify-start gap-3 px-2 py-2 focus-visible:-outline-offset-2"
      onPress={onToggle}
    >
      <View
        className={cn(
          'mt-0.5 h-5 w-5 items-center justify-center rounded-full border',
          isAgreed ? 'border-primary bg-primary' : 'border-text/40',
        )}
      >
        {isAgreed ? <TickIcon size={13} color="#333333" /> : null}
      </View>
      <ThemedText type="comment" className="shrink text-text/70">
        {statement}
      </ThemedText>
    </Button>
  );
}

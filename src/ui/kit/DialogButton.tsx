import { cn } from '@/core/app';
import { Button } from './Button';
import { GradientButton } from './GradientButton';
import { ThemedActivityIndicator } from './shared/ThemedActivityIndicator';

const PILL_CLASS = 'min-h-12 flex-1 px-3 py-3';
const LABEL_CLASS = 'text-[16px] leading-6';
const SOLID_DANGER_GRADIENT = ['#FF7878', '#FF7878'] as const;

interface DialogButtonProps {
  text: string;
  /** `quiet` is the style of the cancel button. */
  kind: 'quiet' | 'main' | 'danger';
  /** Whether the confirmed action is running. */
  isBusy?: boolean;
  onPress: () => void;
}

export const DialogButton = ({ text, kind, isBusy = false, onPress }: DialogButtonProps) =>
  kind === 'quiet' ? (
    <Button
      variant="cancel"
      className={cn(PILL_CLASS, 'bg-cancel/20')}
      textClassName={LABEL_CLASS}
      text={text}
      disabled={isBusy}
      onPress={onPress}
    />
  ) : (
    <GradientButton
      className={PILL_CLASS}
      textClassName={LABEL_CLASS}
      gradientColors={kind === 'danger' ? SOLID_DANGER_GRADIENT : undefined}
      disabled={isBusy}
      slot={isBusy ? <ThemedActivityIndicator size="small" variant="muted" /> : null}
      text={text}
      onPress={onPress}
    />
  );

import { cn } from '@/core/app';
import { Button } from './Button';
import { GradientButton } from './GradientButton';
import { ThemedActivityIndicator } from './shared/ThemedActivityIndicator';

const PILL = 'min-h-12 flex-1 px-3 py-3';
const LABEL = 'text-[16px] leading-6';
const RED = ['#FF7878', '#FF7878'] as const;

interface DialogButtonProps {
  text: string;
  /** `quiet` is for the button that cancels. */
  kind: 'quiet' | 'main' | 'danger';
  /** Whether the confirmed action is running. */
  isBusy?: boolean;
  onPress: () => void;
}

export const DialogButton = ({ text, kind, isBusy = false, onPress }: DialogButtonProps) =>
  kind === 'quiet' ? (
    <Button
      variant="cancel"
      className={cn(PILL, 'bg-cancel/20')}
      textClassName={LABEL}
      text={text}
      disabled={isBusy}
      onPress={onPress}
    />
  ) : (
    <GradientButton
      className={PILL}
      textClassName={LABEL}
      gradientColors={kind === 'danger' ? RED : undefined}
      disabled={isBusy}
      slot={isBusy ? <ThemedActivityIndicator size="small" variant="muted" /> : null}
      text={text}
      onPress={onPress}
    />
  );

import { Button, ThemedActivityIndicator } from '@/ui/kit';

interface PillButtonProps {
  text: string;
  isBusy: boolean;
  disabled?: boolean;
  onPress: () => void;
}

/** The main button at the bottom of the crop editor and the photo picker. */
export const PillButton = ({ text, isBusy, disabled, onPress }: PillButtonProps) => (
  <Button
    accessibilityLabel={text}
    aria-busy={isBusy}
    disabled={disabled || isBusy}
    text={isBusy ? undefined : text}
    className={`h-11 min-w-[83px] rounded-full px-[30px] ${disabled || isBusy ? 'bg-primary/45' : 'bg-primary'}`}
    textClassName="text-[16px] font-semibold text-white"
    onPress={onPress}
  >
    <ThemedActivityIndicator size="small" color="#FFFFFF" />
  </Button>
);

export interface AppleSignInButtonProps {
  disabled: boolean;
  isBusy: boolean;
  /** Whether the user's last sign-in was with Apple. */
  isLastUsed: boolean;
  onPress: () => void;
}

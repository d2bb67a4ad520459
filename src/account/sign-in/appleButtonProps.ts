export interface AppleSignInButtonProps {
  disabled: boolean;
  isBusy: boolean;
  onPress: () => void;
}

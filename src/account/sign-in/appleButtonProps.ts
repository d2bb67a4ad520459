export interface AppleButtonProps {
  disabled: boolean;
  isBusy: boolean;
  onPress: () => void;
}

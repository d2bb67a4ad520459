import './animatedClassNames';
import './pressBySpace';

export * from './shared';

export { AdaptiveGlass, type AdaptiveGlassProps } from './AdaptiveGlass';
export { AlertHost } from './AlertHost';
export { BottomSafeAreaView } from './BottomSafeAreaView';
export { BottomSheetWrapper, type BottomSheetWrapperProps } from './BottomSheetWrapper';
export { Button, type ButtonProps, type ButtonVariant } from './Button';
export { CommunitySwitch } from './CommunitySwitch';
export { ConfirmModal, type ConfirmModalProps } from './ConfirmModal';
export { DateTimePickerRN } from './DateTimePickerRN';
export type { FullscreenEditId } from './fullscreenEdit';
export { GlassModal, type GlassModalProps } from './GlassModal';
export { GlassWrapper, type GlassWrapperProps } from './GlassWrapper';
export { GradientButton, type GradientButtonProps } from './GradientButton';
export { supportsAndroidLiveBlur } from './liveBlur';
export { ModalCenter, type ModalCenterProps } from './ModalCenter';
export { Navbar, type NavbarProps } from './Navbar';
export { openSettingAlert } from './openSettingAlert';
export { RnBlurView, type RnBlurViewProps } from './RnBlurView';
export { ThemedInput, type ThemedInputProps } from './ThemedInput';
export { ThemedSwitch } from './ThemedSwitch';
export type { ThemedSwitchProps } from './themedSwitchProps';
export { ThemedText, type ThemedTextProps, type ThemedTextType } from './ThemedText';
export { Toaster } from './Toaster';
export { useKeyboardSpace } from './overlay/useKeyboardSpace';
export { useReduceTransparency } from './useReduceTransparency';

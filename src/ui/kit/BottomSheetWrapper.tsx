import { Sheet, type SheetProps } from './Sheet';

export interface BottomSheetWrapperProps extends SheetProps {
  show: boolean;
}

/** A bottom sheet that is open while `show` is true. It covers only the screen that renders it. */
export const BottomSheetWrapper = ({ show, ...sheet }: BottomSheetWrapperProps) =>
  show ? <Sheet {...sheet} /> : null;

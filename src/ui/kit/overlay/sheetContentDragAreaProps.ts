import type { ReactNode } from 'react';
import type { PanGesture } from 'react-native-gesture-handler';

export interface SheetContentDragAreaProps {
  createDragGesture: (isEnabled: boolean) => PanGesture;
  canDrag: boolean;
  children: ReactNode;
}

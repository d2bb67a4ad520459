import { useState } from 'react';
import { View } from 'react-native';
import { Button } from '@/ui/kit';
import { LogViewer } from './LogViewer';
import { useDraggableButton } from './useDraggableButton';

/** A floating button that opens the log from every screen. */
export function LoggerOverlay() {
  const [isOpen, setIsOpen] = useState(false);
  const { frame, button } = useDraggableButton(() => setIsOpen(true));
  return (
    <>
      <View className="absolute touch-none select-none" {...frame}>
        <Button
          text="Logs"
          className="min-h-11 rounded-full bg-text px-4"
          textClassName="text-[14px] text-background"
          {...button}
        />
      </View>
      {isOpen ? <LogViewer onClose={() => setIsOpen(false)} /> : null}
    </>
  );
}

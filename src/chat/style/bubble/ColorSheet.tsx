import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { BottomSheetWrapper, Button, GradientButton } from '@/ui/kit';
import { ColorPicker } from '../color-picker/ColorPicker';

interface ColorSheetProps {
  /** The colour that is selected when the sheet opens. */
  color: string;
  onConfirm: (color: string) => void;
  onClose: () => void;
}

/**
 * A sheet in which the user picks a colour. Mount it each time it opens, so that it starts with
 * `color`.
 */
export function ColorSheet({ color, onConfirm, onClose }: ColorSheetProps) {
  const { t } = useTranslation();
  // The picker returns lower case, so also convert the initial colour, which may have capitals.
  const [workingColor, setWorkingColor] = useState(color.toLowerCase());
  return (
    <BottomSheetWrapper
      show
      title={t('选择颜色')}
      onClose={onClose}
      // Dragging on the colour picker must change only the colour, not move the sheet.
      enableContentPanningGesture={false}
      // Keep the picker away from the edges of the screen, where Android treats a drag as its back
      // gesture.
      className="px-10"
    >
      <ColorPicker initialColor={color} onChange={setWorkingColor} />
      <View className="w-full flex-row gap-3 py-4">
        <Button
          text={t('取消')}
          className="flex-1 rounded-full bg-text/5 px-3 py-4"
          textClassName="text-[20px] leading-6 font-semibold"
          onPress={onClose}
        />
        <GradientButton
          text={t('确认')}
          className="flex-1 px-3"
          onPress={() => onConfirm(workingColor)}
        />
      </View>
    </BottomSheetWrapper>
  );
}

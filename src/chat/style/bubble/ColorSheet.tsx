import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { BottomSheetWrapper, Button, GradientButton } from '@/ui/kit';
import { ColorPicker } from '../color-picker/ColorPicker';

interface ColorSheetProps {
  /** The colour that is selected at first. */
  color: string;
  onConfirm: (color: string) => void;
  onClose: () => void;
}

/**
 * A sheet in which the user picks a colour. Render it only while it is open, so that it starts with
 * `color`.
 */
export function ColorSheet({ color, onConfirm, onClose }: ColorSheetProps) {
  const { t } = useTranslation();
  const [workingColor, setWorkingColor] = useState(color.toLowerCase());
  return (
    <BottomSheetWrapper
      show
      title={t('选择颜色')}
      onClose={onClose}
      // Dragging on the picker must change the colour, not move the sheet.
      enableContentPanningGesture={false}
      // Android treats drags from the screen edge as its back gesture, so keep the picker away from
      // the edges.
      className="px-10"
    >
      <ColorPicker color={workingColor} onChange={setWorkingColor} />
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

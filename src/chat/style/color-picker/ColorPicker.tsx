import { LinearGradient } from 'expo-linear-gradient';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { OverlayGradient } from '@/ui/kit';
import { DragArea } from './DragArea';
import { HexField } from './HexField';
import { hexToHsv, hsvToHex, type Hsv } from './hsv';

interface ColorPickerProps {
  /** The colour in the format `#ff9cbe`. */
  color: string;
  /** Called for each change, also during a drag. */
  onChange: (color: string) => void;
}

const HUE_COLORS = ['#f00', '#ff0', '#0f0', '#0ff', '#00f', '#f0f', '#f00'] as const;
const LEFT_TO_RIGHT = { start: { x: 0, y: 0 }, end: { x: 1, y: 0 } };
const percent = (share: number) => Math.round(share * 100);

/**
 * A colour picker with a field for the hex code, an area for saturation and brightness, and a
 * slider for the hue. Opacity is not supported.
 */
export function ColorPicker({ color, onChange }: ColorPickerProps) {
  const { t } = useTranslation();
  const [picked, setPicked] = useState<Hsv>({ hue: 0, saturation: 0, brightness: 0 });
  // Several positions can have the same colour: the whole lower edge is black. So keep the picked
  // position as long as `color` is the colour at that position.
  const hsv = hsvToHex(picked) === color ? picked : hexToHsv(color, picked);
  const { hue, saturation, brightness } = hsv;
  const pureColor = hsvToHex({ hue, saturation: 1, brightness: 1 });
  const pick = (change: Partial<Hsv>) => {
    const next = { ...hsv, ...change };
    setPicked(next);
    onChange(hsvToHex(next));
  };

  return (
    <View className="w-full gap-4">
      <HexField color={color} onChange={onChange} />
      <DragArea
        label={t('饱和度和亮度')}
        value={{
          now: percent(saturation),
          max: 100,
          text: `${percent(saturation)} %, ${percent(brightness)} %`,
        }}
        position={{ x: saturation, y: 1 - brightness }}
        step={0.01}
        color={color}
        onMove={({ x, y }) => pick({ saturation: x, brightness: 1 - y })}
        className="h-[208px] rounded-[20px]"
      >
        <View style={[StyleSheet.absoluteFill, styles.panel]} pointerEvents="none">
          <LinearGradient
            colors={['#fff', pureColor]}
            {...LEFT_TO_RIGHT}
            style={StyleSheet.absoluteFill}
          />
          <LinearGradient colors={['#0000', '#000']} style={StyleSheet.absoluteFill} />
        </View>
      </DragArea>
      <DragArea
        label={t('色相')}
        value={{ now: Math.round(hue), max: 360, text: `${Math.round(hue)}°` }}
        position={{ x: hue / 360, y: 0.5 }}
        step={1 / 360}
        color={pureColor}
        // The hues 0 and 360 are both red. Do not convert 360 to 0, so that the thumb stays at the
        // end.
        onMove={({ x }) => pick({ hue: x * 360 })}
        className="h-11 justify-center"
      >
        <OverlayGradient
          colors={HUE_COLORS}
          {...LEFT_TO_RIGHT}
          style={{ height: 22, borderRadius: 11, overflow: 'hidden' }}
        />
      </DragArea>
    </View>
  );
}

const styles = StyleSheet.create({ panel: { borderRadius: 20, overflow: 'hidden' } });

import { LinearGradient } from 'expo-linear-gradient';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { OverlayGradient } from '@/ui/kit';
import { DragArea } from './DragArea';
import { HexField } from './HexField';
import { hexToHsv, hsvToHex, normalizeHexColor, type HsvColor } from './hsv';

interface ColorPickerProps {
  /** The colour that is selected at first, in the format `#ff9cbe`. */
  initialColor: string;
  /** Called for each change, even while the user is dragging. Receives the colour in lower case. */
  onChange: (color: string) => void;
}

const HUE_COLORS = ['#f00', '#ff0', '#0f0', '#0ff', '#00f', '#f0f', '#f00'] as const;
const HORIZONTAL_GRADIENT_POINTS = { start: { x: 0, y: 0 }, end: { x: 1, y: 0 } };
/**
 * Fallback for values that the initial colour does not define: greys have no hue, and black has no
 * saturation.
 */
const DEFAULT_HSV_COLOR: HsvColor = { hue: 0, saturation: 0, brightness: 0 };
const toPercent = (share: number) => Math.round(share * 100);

/**
 * A colour picker with a text field for the hex code, an area for saturation and brightness, and a
 * slider for the hue. The opacity cannot be changed.
 */
export function ColorPicker({ initialColor, onChange }: ColorPickerProps) {
  const { t } = useTranslation();
  const [hsv, setHsv] = useState(() => hexToHsv(initialColor, DEFAULT_HSV_COLOR));
  /** The text that the user is typing. Otherwise undefined, so that the field shows the colour. */
  const [typedCode, setTypedCode] = useState<string>();
  const { hue, saturation, brightness } = hsv;
  const color = hsvToHex(hsv);
  const pureColor = hsvToHex({ hue, saturation: 1, brightness: 1 });

  const pick = (change: Partial<HsvColor>) => {
    const next = { ...hsv, ...change };
    setHsv(next);
    onChange(hsvToHex(next));
  };
  const handleDrag = (change: Partial<HsvColor>) => {
    pick(change);
    // Show the picked colour instead of the typed text. `onBlur` is not enough, because dragging
    // does not blur the text field on phones.
    setTypedCode(undefined);
  };
  const handleTyping = (text: string) => {
    setTypedCode(text);
    const typedColor = normalizeHexColor(text);
    if (typedColor) pick(hexToHsv(typedColor, hsv));
  };

  return (
    <View className="w-full gap-4">
      <HexField
        color={color}
        text={typedCode ?? color.toUpperCase()}
        onChangeText={handleTyping}
        onBlur={() => setTypedCode(undefined)}
      />
      <DragArea
        label={t('饱和度和亮度')}
        value={{
          now: toPercent(saturation),
          max: 100,
          text: `${toPercent(saturation)} %, ${toPercent(brightness)} %`,
        }}
        position={{ x: saturation, y: 1 - brightness }}
        step={0.01}
        color={color}
        onMove={({ x, y }) => handleDrag({ saturation: x, brightness: 1 - y })}
        className="h-[208px] rounded-[20px]"
      >
        <View style={[StyleSheet.absoluteFill, styles.panel]} pointerEvents="none">
          <LinearGradient
            colors={['#fff', pureColor]}
            {...HORIZONTAL_GRADIENT_POINTS}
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
        // Do not convert the hue 360 to 0, although both are red. Otherwise the thumb would jump
        // from the end of the slider to its start.
        onMove={({ x }) => handleDrag({ hue: x * 360 })}
        className="h-11 justify-center"
      >
        <OverlayGradient
          colors={HUE_COLORS}
          {...HORIZONTAL_GRADIENT_POINTS}
          style={{ height: 22, borderRadius: 11, overflow: 'hidden' }}
        />
      </DragArea>
    </View>
  );
}

const styles = StyleSheet.create({ panel: { borderRadius: 20, overflow: 'hidden' } });

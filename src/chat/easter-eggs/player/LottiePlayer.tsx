import { useMemo } from 'react';
import { View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';
import Svg from 'react-native-svg';
import type { LottieAnimation, LottieLayer } from './lottie';
import { LottieDrawing } from './LottieDrawing';
import { toMotion, type Clock } from './motion';
import { getBox } from './readShape';

interface LottiePlayerProps {
  animation: LottieAnimation;
  width: number;
  height: number;
  speed: number;
  resizeMode: 'contain' | 'cover';
}

/** Plays an animation in a loop, scaled to fit or to cover the given size. */
export function LottiePlayer({ animation, width, height, speed, resizeMode }: LottiePlayerProps) {
  const isStill = useReducedMotion();
  const { w, h, fr, ip, op } = animation;
  const clock = useMemo(
    () => ({ ip, op, duration: ((op - ip) / fr / speed) * 1000, isStill }),
    [ip, op, fr, speed, isStill],
  );
  const fit = resizeMode === 'cover' ? Math.max : Math.min;
  const scale = fit(width / w, height / h);
  return (
    <View className="overflow-hidden" style={{ width, height }}>
      <View
        style={{
          position: 'absolute',
          left: (width - w * scale) / 2,
          top: (height - h * scale) / 2,
          width: w * scale,
          height: h * scale,
        }}
      >
        {animation.layers
          .map((layer, at) => <Layer key={at} layer={layer} scale={scale} clock={clock} />)
          .reverse()}
      </View>
    </View>
  );
}

interface LayerProps {
  layer: LottieLayer;
  scale: number;
  clock: Clock;
}

/**
 * Draws one layer. Position, rotation, scale and opacity have different keyframes, so each is
 * animated in its own nested view.
 */
function Layer({ layer: { ks, shapes }, scale, clock }: LayerProps) {
  const box = getBox(shapes);
  // Anchor points are never animated, so the value has no keyframes.
  const [anchorX = 0, anchorY = 0] = [ks.a.k].flat() as number[];
  const motions = useMemo(
    () => ({
      place: toMotion(ks.p, clock, ([x = 0, y = 0]) => ({
        transform: [{ translateX: x * scale }, { translateY: y * scale }],
      })),
      turn: toMotion(ks.r, clock, ([degrees = 0]) => ({
        transform: [{ rotate: `${degrees}deg` }],
      })),
      size: toMotion(ks.s, clock, ([x = 100, y = 100]) => ({
        transform: [{ scaleX: x / 100 }, { scaleY: y / 100 }],
      })),
      opacity: toMotion(ks.o, clock, ([percent = 100]) => ({ opacity: percent / 100 })),
    }),
    [ks, clock, scale],
  );
  const size = { width: box.width * scale, height: box.height * scale };
  return (
    <Animated.View style={[POINT, motions.place]}>
      <Animated.View style={[POINT, motions.turn]}>
        <Animated.View style={[POINT, motions.size]}>
          <Animated.View
            style={[
              {
                position: 'absolute',
                left: (box.x - anchorX) * scale,
                top: (box.y - anchorY) * scale,
                ...size,
              },
              motions.opacity,
            ]}
          >
            <Svg {...size} viewBox={`${box.x} ${box.y} ${box.width} ${box.height}`}>
              {shapes.map((group, at) => <LottieDrawing key={at} group={group} />).reverse()}
            </Svg>
          </Animated.View>
        </Animated.View>
      </Animated.View>
    </Animated.View>
  );
}

const POINT = { position: 'absolute', left: 0, top: 0, width: 0, height: 0 } as const;

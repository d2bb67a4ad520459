import { useMemo } from 'react';
import { View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';
import Svg from 'react-native-svg';
import type { LottieAnimation, LottieLayer } from './lottie';
import { LottieGroupView } from './LottieGroupView';
import { toAnimatedStyle, type AnimationTimeline } from './toAnimatedStyle';
import { getBoundingBox } from './shapeGeometry';

interface LottiePlayerProps {
  animation: LottieAnimation;
  width: number;
  height: number;
  speed: number;
  resizeMode: 'contain' | 'cover';
}

/** Plays an animation in a loop. Scales the animation to fit into the given size or to cover it. */
export function LottiePlayer({ animation, width, height, speed, resizeMode }: LottiePlayerProps) {
  const isMotionReduced = useReducedMotion();
  const { w, h, fr, ip, op } = animation;
  const timeline = useMemo(
    () => ({ ip, op, duration: ((op - ip) / fr / speed) * 1000, isMotionReduced }),
    [ip, op, fr, speed, isMotionReduced],
  );
  const pickScale = resizeMode === 'cover' ? Math.max : Math.min;
  const scale = pickScale(width / w, height / h);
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
          .map((layer, at) => (
            <LayerView key={at} layer={layer} scale={scale} timeline={timeline} />
          ))
          .reverse()}
      </View>
    </View>
  );
}

interface LayerProps {
  layer: LottieLayer;
  scale: number;
  timeline: AnimationTimeline;
}

/**
 * Draws a layer. Uses a separate nested view for each animated property, because position,
 * rotation, scale and opacity have different keyframes.
 */
function LayerView({ layer: { ks, shapes }, scale, timeline }: LayerProps) {
  const box = getBoundingBox(shapes);
  // Read the anchor point (`ks.a`) as a constant, because the app's animation files never animate
  // it.
  const [anchorX = 0, anchorY = 0] = [ks.a.k].flat() as number[];
  const animatedStyles = useMemo(
    () => ({
      place: toAnimatedStyle(ks.p, timeline, ([x = 0, y = 0]) => ({
        transform: [{ translateX: x * scale }, { translateY: y * scale }],
      })),
      turn: toAnimatedStyle(ks.r, timeline, ([degrees = 0]) => ({
        transform: [{ rotate: `${degrees}deg` }],
      })),
      size: toAnimatedStyle(ks.s, timeline, ([x = 100, y = 100]) => ({
        transform: [{ scaleX: x / 100 }, { scaleY: y / 100 }],
      })),
      opacity: toAnimatedStyle(ks.o, timeline, ([percent = 100]) => ({ opacity: percent / 100 })),
    }),
    [ks, timeline, scale],
  );
  const size = { width: box.width * scale, height: box.height * scale };
  return (
    <Animated.View style={[ZERO_SIZE_STYLE, animatedStyles.place]}>
      <Animated.View style={[ZERO_SIZE_STYLE, animatedStyles.turn]}>
        <Animated.View style={[ZERO_SIZE_STYLE, animatedStyles.size]}>
          <Animated.View
            style={[
              {
                position: 'absolute',
                left: (box.x - anchorX) * scale,
                top: (box.y - anchorY) * scale,
                ...size,
              },
              animatedStyles.opacity,
            ]}
          >
            <Svg {...size} viewBox={`${box.x} ${box.y} ${box.width} ${box.height}`}>
              {shapes.map((group, at) => <LottieGroupView key={at} group={group} />).reverse()}
            </Svg>
          </Animated.View>
        </Animated.View>
      </Animated.View>
    </Animated.View>
  );
}

const ZERO_SIZE_STYLE = { position: 'absolute', left: 0, top: 0, width: 0, height: 0 } as const;

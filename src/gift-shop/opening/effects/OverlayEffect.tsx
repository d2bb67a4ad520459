/*
 * Draws one of three animations in a layer of the given size: drifting particles, a meteor shower
 * or heart bubbles. The kind is taken from `type`, or is looked up from `giftType` if `type` is
 * missing. Each count affects only its own effect, so the other two counts have no influence.
 */
import { View } from 'react-native';
import { getEffectTypeByGiftType, type EffectType } from './getEffectTypeByGiftType';
import { HeartBubbleEffect } from './HeartBubbleEffect';
import { MeteorShowerEffect } from './MeteorShowerEffect';
import { ParticleEffect } from './ParticleEffect';
import type { EffectSizeOnScreen } from './viewbox';

interface OverlayEffectProps extends EffectSizeOnScreen {
  /** The gift that determines the effect if `type` is missing. */
  giftType?: string;
  /**
   * Takes precedence over `giftType`. If both are missing, the effect is a meteor shower.
   */
  type?: EffectType;
  particleCount?: number;
  meteorExpectedCount?: number;
  heartBubbleCount?: number;
  enabled?: boolean;
}

/** Shows the animation around a gift while the gift is being opened. Ignores touches. */
export function OverlayEffect({
  width,
  height,
  giftType,
  type = getEffectTypeByGiftType(giftType),
  particleCount = 40,
  meteorExpectedCount = 16,
  heartBubbleCount = 10,
  enabled = true,
}: OverlayEffectProps) {
  // The effects scale their positions to this size, so it has to match the size of the view around
  // them.
  const layer = { width, height, enabled };
  return (
    <View
      aria-hidden
      pointerEvents="none"
      className="absolute left-0 top-0"
      style={{ width, height }}
    >
      {type === 'particles' ? <ParticleEffect count={particleCount} {...layer} /> : null}
      {type === 'meteor-shower' ? (
        <MeteorShowerEffect expectedCount={meteorExpectedCount} {...layer} />
      ) : null}
      {type === 'heart-bubbles' ? <HeartBubbleEffect count={heartBubbleCount} {...layer} /> : null}
    </View>
  );
}

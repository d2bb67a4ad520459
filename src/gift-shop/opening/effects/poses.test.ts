/*
 * Checks the poses of particles, meteors and hearts at chosen moments of a loop. While a
 * configuration is generated, `Math.random` returns a fixed number, so the expected values can be
 * calculated by hand. The poses are then computed for several screen sizes to check the scaling.
 */
import { createHeartBubblePath, generateHeartBubbles } from './heartBubbles';
import { createMeteorPath, generateMeteors, getMeteorShape } from './meteors';
import { createParticlePath, generateParticles } from './particles';

/**
 * The same size as the viewbox, so positions are not scaled. `doubleScreen` doubles them.
 */
const baseScreen = { width: 393, height: 852 };
const doubleScreen = { width: 786, height: 1704 };
/**
 * `Math.random` never returns 1, so this stands for the upper end of each range.
 */
const MAX_RANDOM = 1 - Number.EPSILON;

/** Creates an effect's configuration with the same value for all random numbers. */
function generateWithRandom<Config>(
  randomValue: number,
  generate: (count: number) => Config[],
): Config {
  const random = jest.spyOn(Math, 'random').mockReturnValue(randomValue);
  const [config] = generate(1);
  random.mockRestore();
  return config!;
}

test('a particle moves out and back, and has the same size on all screens', () => {
  const particle = generateWithRandom(0.75, generateParticles);
  expect(particle).toMatchObject({ cx: 294.75, cy: 639, radius: 4.75, moveX: 15, duration: 8500 });
  const poseAt = createParticlePath(particle, doubleScreen);
  const rest = { x: 589.5, y: 1278, opacity: 0.325 };
  for (const time of [0, 1]) {
    const pose = poseAt(time);
    expect(pose.x).toBeCloseTo(rest.x);
    expect(pose.opacity).toBeCloseTo(rest.opacity);
  }
  expect(poseAt(0.5)).toEqual({ x: 589.5 + 30, y: 1278 + 30, opacity: 0.8 });
  // The particle is farthest away at 0.5. It starts slowly, so at 0.25 it has covered only a
  // quarter of the distance.
  expect(poseAt(0.25).x).toBeCloseTo(589.5 + 30 / 4);
});

test('a meteor flies in the direction of its head, whatever the proportions of the screen', () => {
  const meteor = generateWithRandom(MAX_RANDOM, generateMeteors);
  expect(meteor.startX).toBeCloseTo(493);
  expect(meteor.startY).toBeCloseTo(596.4);
  expect(getMeteorShape(meteor, baseScreen).degrees).toBeCloseTo(135);
  expect(getMeteorShape(meteor, baseScreen).length).toBeCloseTo(150);

  // The horizontal scale is about 3.05 and the vertical one about 0.70, so the flight is flatter
  // than 135 degrees. The tail must be distorted in the same way to stay in line with it.
  const wideScreen = { width: 1200, height: 600 };
  const { degrees, length } = getMeteorShape(meteor, wideScreen);
  const poseAt = createMeteorPath(meteor, wideScreen);
  const [start, end] = [poseAt(0), poseAt(1)];
  const flight = Math.atan2(end.y - start.y, end.x - start.x);
  expect((flight * 180) / Math.PI).toBeCloseTo(degrees);
  // `start` is the centre of the meteor, so add half the length to get the position of the head.
  expect(start.x + (Math.cos(flight) * length) / 2).toBeCloseTo((493 * 1200) / 393);
  // The flight distance is 1.5 * 852 = 1278, which is about 903.7 along each axis. Scaled, that is
  // 903.7 * 1200 / 393 = 2759 to the left and 903.7 * 600 / 852 = 636 down.
  expect([start.x - end.x, start.y - end.y].map(Math.round)).toEqual([2759, -636]);

  const tinyShape = getMeteorShape(meteor, { width: 1, height: 1 });
  expect([tinyShape.length, tinyShape.thickness]).toEqual([1, 1]);
});

test('a heart rises by more than half the screen, and moves more and more to the side', () => {
  const heart = generateWithRandom(0, generateHeartBubbles);
  const [start, early, late, end] = [0, 0.25, 0.75, 1].map(
    createHeartBubblePath(heart, baseScreen),
  );
  expect(start).toEqual({ x: 0, y: 639, scale: expect.closeTo(0.24), opacity: 0.2 });
  expect(end!.y).toBeCloseTo(639 - 468.6);
  // `swayX` is -30 here. The sine is 1 at 0.25 and -1 at 0.75, which gives -30 * 0.25 = -7.5 and
  // 30 * 0.75 = 22.5.
  expect([early!.x, late!.x]).toEqual([expect.closeTo(-7.5), expect.closeTo(22.5)]);
  expect(createHeartBubblePath(heart, doubleScreen)(0.5)).toMatchObject({ scale: 0.8, opacity: 1 });
});

import {
  cropDownscale,
  fitCropFrame,
  getAvatarCropFrame,
  getCoverSize,
  mapCropPixels,
  type CropFrame,
} from './cropGeometry';

test('frames are centred in the area, and empty before the area is measured', () => {
  const shape = { width: 243, height: 526 };
  expect(fitCropFrame(393, 700, shape)).toEqual({ x: 58, y: 49, width: 278, height: 602 });
  expect(fitCropFrame(0, 0, shape)).toEqual({ x: 0, y: 0, width: 0, height: 0 });
  const circle = { x: 55, y: 209, width: 283, height: 283 };
  expect(getAvatarCropFrame({ width: 393, height: 700 })).toEqual(circle);
  expect(getAvatarCropFrame({ width: 0, height: 0 }).width).toBe(0);
});

describe('mapCropPixels', () => {
  const area = { width: 393, height: 700 };
  const map = (
    image: { width: number; height: number },
    box: { width: number; height: number },
    frame: CropFrame,
    { scale = 1, tx = 0, ty = 0 } = {},
  ) => {
    const fitted = getCoverSize(image, box);
    return mapCropPixels({
      areaWidth: area.width,
      areaHeight: area.height,
      fittedWidth: fitted.width,
      fittedHeight: fitted.height,
      scale,
      tx,
      ty,
      frameX: frame.x,
      frameY: frame.y,
      frameWidth: frame.width,
      frameHeight: frame.height,
      imageWidth: image.width,
      imageHeight: image.height,
    });
  };
  const photo = { width: 3024, height: 4032 };
  const background = { x: 58, y: 49, width: 278, height: 602 };
  const avatarFrame = { x: 55, y: 209, width: 283, height: 283 };

  test.each([
    ['maps a background', map(photo, area, background, { scale: 0.86 }), [584, 0, 1862, 4032]],
    ['maps an avatar', map(photo, avatarFrame, avatarFrame), [0, 509, 3024, 3024]],
    [
      'limits an image moved past the left edge',
      map(photo, avatarFrame, avatarFrame, { tx: 400 }),
      [0, 509, 3024, 3024],
    ],
    [
      'limits an image moved past the right edge',
      map(photo, avatarFrame, avatarFrame, { tx: -400 }),
      [3023, 509, 1, 3024],
    ],
  ])('%s', (_, { originX, originY, width, height }, expected) => {
    expect([originX, originY, width, height]).toEqual(expected);
  });

  test('never ends outside the image, even if origin and size are both rounded up', () => {
    const image = { width: 100, height: 100 };
    for (let tx = -40; tx <= 40; tx += 0.37) {
      const { originX, width } = map(image, avatarFrame, avatarFrame, { scale: 1.3, tx });
      expect(originX + width).toBeLessThanOrEqual(100);
    }
  });
});

test.each([
  [2048, 1000, undefined],
  [100, 100, undefined],
  [1862, 4032, { width: 946, height: 2048 }],
  [4096, 1, { width: 2048, height: 1 }],
])('an image of %d × %d pixels is resized to %j', (width, height, resize) => {
  expect(cropDownscale(width, height, 2048)).toEqual(resize ? [{ resize }] : []);
});

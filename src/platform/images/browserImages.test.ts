import { createImageFileWithCanvas } from './browserImages';

// The simulated browser of the tests cannot draw, so replace the methods of the canvas.
it('frees the memory of the canvas when the image is encoded', async () => {
  const encodedSizes: number[][] = [];
  const canvas = document.createElement('canvas');
  jest.spyOn(document, 'createElement').mockReturnValue(canvas);
  canvas.getContext = jest.fn(() => ({ fillRect: () => undefined })) as never;
  canvas.toBlob = (onEncoded) => {
    encodedSizes.push([canvas.width, canvas.height]);
    onEncoded(new Blob());
  };
  URL.createObjectURL = () => 'blob:http://localhost/1';

  const uri = await createImageFileWithCanvas({
    size: { width: 4000, height: 3000 },
    fileName: 'cropped.jpg',
    mimeType: 'image/jpeg',
    draw: () => undefined,
  });
  expect(uri).toBe('blob:http://localhost/1#cropped.jpg');
  expect(encodedSizes).toEqual([[4000, 3000]]);
  expect([canvas.width, canvas.height]).toEqual([0, 0]);
});

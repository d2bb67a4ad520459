import { scheduleAvatarLoad } from './avatarLoadQueue';

describe('scheduleAvatarLoad', () => {
  let frames: Map<number, () => void>;

  beforeEach(() => {
    frames = new Map();
    let id = 0;
    jest.spyOn(globalThis, 'requestAnimationFrame').mockImplementation((callback) => {
      frames.set(++id, () => callback(0));
      return id;
    });
    jest.spyOn(globalThis, 'cancelAnimationFrame').mockImplementation((frame) => {
      frames.delete(Number(frame));
    });
  });
  afterEach(() => jest.restoreAllMocks());

  const drawFrame = () => {
    const due = [...frames.values()];
    frames.clear();
    due.forEach((run) => run());
  };

  it('starts two loads per frame, in order, and skips cancelled ones', () => {
    const started: string[] = [];
    const schedule = (name: string) => scheduleAvatarLoad(() => started.push(name));
    schedule('a');
    const cancelB = schedule('b');
    ['c', 'd', 'e'].forEach(schedule);
    cancelB();

    drawFrame();
    expect(started).toEqual(['a', 'c']);
    drawFrame();
    expect(started).toEqual(['a', 'c', 'd', 'e']);
    expect(frames.size).toBe(0);
  });

  it('requests no frame while the queue is empty, and works again afterwards', () => {
    const load = jest.fn();
    scheduleAvatarLoad(load)();
    expect(frames.size).toBe(0);
    scheduleAvatarLoad(load);
    drawFrame();
    expect(load).toHaveBeenCalledTimes(1);
  });
});

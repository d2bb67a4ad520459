import { analyticsClient } from '@/platform/analytics';
import { STORAGE_KEYS, SyncStorage } from '../state';
import { SensorTrack, type AnalyticsProperties } from './sensorTrack';

const sent = jest.spyOn(analyticsClient, 'track').mockImplementation();
let tracker: SensorTrack;

beforeEach(() => {
  localStorage.clear();
  sent.mockClear();
  tracker = new SensorTrack();
});

const lastRecord = () => sent.mock.lastCall![1];

/** Returns the properties of one group, such as `content_info`, from the last event. */
const lastGroup = (name: string) =>
  Object.fromEntries(
    Object.entries(lastRecord())
      .filter(([key]) => key.startsWith(`${name}$$`))
      .map(([key, value]) => [key.slice(name.length + 2), value]),
  );

it('sends the event with its page and the previous page, without empty fields', () => {
  tracker.setPathname('/');
  tracker.setPathname('/more/creator-home-edit');
  tracker.click('save_click', { content_info: { id: 0, title: '', type: 'ROLE' } });
  expect(sent.mock.lastCall![0]).toBe('save_click');
  expect(lastGroup('content_info')).toEqual({ type: 'ROLE' });
  expect(lastGroup('page_info')).toEqual({});
  expect(lastGroup('event_info')).toEqual({
    action: 'CLICK',
    event: 'save_click',
    current_page_name: 'MORE/CREATOR-HOME-EDIT',
    source_page: 'CHAT_LIST',
  });
  expect(lastRecord()).toMatchObject({
    platform: 'app',
    language: expect.any(String),
    theme_mode: 'auto_light',
    user_info$$is_activated: 'false',
  });
});

it.each<[string, AnalyticsProperties, string, object]>([
  [
    'a value',
    { event_info: { source_page: 'SETTINGS' } },
    'event_info',
    { source_page: 'SETTINGS' },
  ],
  ['an empty text', { event_info: { source_page: '' } }, 'event_info', {}],
  ['false', { page_info: { id: false } }, 'page_info', { title: 'Noa' }],
  ['zero', { payment_info: { session_id: 0 } }, 'payment_info', {}],
])('lets %s from the caller replace a default', (_, properties, group, expected) => {
  tracker.setPathname('/chat');
  tracker.setPathname('/me');
  tracker.updatePageInfo({ id: 'r1', title: 'Noa' });
  tracker.updateSessionId();
  tracker.track('step', properties);
  const { event: _event, current_page_name: _page, ...shown } = lastGroup(group);
  expect(shown).toEqual(expected);
});

it('sends plain values and other groups, too', () => {
  tracker.track('step', { count: 0, note: null, group_info: { id: 'g1', size: 0 }, platform: 'x' });
  expect(lastRecord()).toMatchObject({ count: 0, group_info$$id: 'g1', platform: 'app' });
  expect(lastRecord()).not.toHaveProperty('note');
  expect(lastRecord()).not.toHaveProperty('group_info$$size');
});

it('stores the state of the AI only when it changes', () => {
  const write = jest.spyOn(SyncStorage, 'setItem');
  tracker.setIsApiActivated(true);
  tracker.setIsApiActivated(true);
  expect(write.mock.calls).toEqual([[STORAGE_KEYS.API_IS_VALID, 'true']]);
  expect(new SensorTrack().is_activated).toBe(true);
});

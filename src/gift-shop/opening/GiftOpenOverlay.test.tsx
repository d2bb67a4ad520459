import { fireEvent, render, screen } from '@testing-library/react-native';
import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import type { LocalMessage } from '@/model';
import { ThemeProvider } from '@/ui/theme';
import { OverlayEffect } from './effects/OverlayEffect';
import { GiftOpenOverlay } from './GiftOpenOverlay';

jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  usePathname: () => '/chat',
}));

const pageView = jest.spyOn(sensorTrack, 'pageView').mockReturnValue();
const click = jest.spyOn(sensorTrack, 'click').mockReturnValue();
const updatePageInfo = jest.spyOn(sensorTrack, 'updatePageInfo').mockReturnValue();
const onListenHeart = jest.fn();
const pageInfo = { id: 'noa', title: 'Noa', type: 'ROLE' };

const createMessage = (content: string): LocalMessage => ({
  id: 'm',
  role: 'user',
  createdAt: 1,
  content,
});
const createOverlay = (content: string, visible = true) => (
  <ThemeProvider>
    <GiftOpenOverlay
      visible={visible}
      message={createMessage(content)}
      giftType="oath_ring"
      pageInfo={pageInfo}
      onClose={jest.fn()}
      onListenHeart={onListenHeart}
    />
  </ThemeProvider>
);
const handleListen = () => fireEvent.press(screen.getByText(i18n.t('听听TA的心声')));

beforeEach(() => jest.clearAllMocks());

test('an opened gift shows its message, and is reported as a page until it is closed', () => {
  const gift = { type: 'gift', productCode: 'oath_ring', cabinetEntryId: '7', message: 'For you' };
  const trackInfo = {
    content_info: { id: 'oath_ring', type: 'GIFT' },
    content_add_info: { id: '7', type: 'GIFT_HISTORY' },
    event_info: { current_page_name: 'GIFT_DISPLAY' },
  };
  render(createOverlay(JSON.stringify(gift)));
  screen.getByText('For you');
  expect(pageView.mock.calls).toEqual([[trackInfo]]);
  handleListen();
  expect(click).toHaveBeenCalledWith('view_gift_history_click', trackInfo);
  expect(onListenHeart).toHaveBeenCalledTimes(1);
  screen.rerender(createOverlay(JSON.stringify(gift), false));
  expect(updatePageInfo.mock.calls).toEqual([[pageInfo], [pageInfo]]);
  expect(screen.queryByText('For you')).toBeNull();
});

test.each(['', 'Hi', 'null'])(
  'a message with the invalid content %j can still be opened',
  (content) => {
    render(createOverlay(content));
    handleListen();
    expect(onListenHeart).toHaveBeenCalledTimes(1);
    expect([pageView.mock.calls, click.mock.calls]).toEqual([[], []]);
  },
);

test.each([
  ['mooncake', {}, 40],
  ['moon_rocket', {}, 40],
  ['cool_sports_car', {}, 10],
  ['eternal_crown', {}, 16],
  ['', { meteorExpectedCount: 8 }, 8],
  ['ring', { type: 'particles', particleCount: 3 }, 3],
  ['ring', { meteorExpectedCount: 0 }, 0],
  ['ring', { enabled: false }, 0],
] as const)('the animation for %j with %j has %i elements', (giftType, choice, count) => {
  render(<OverlayEffect width={390} height={844} giftType={giftType} {...choice} />);
  const layer = screen.toJSON() as { children: unknown[] | null };
  expect(layer.children?.length ?? 0).toBe(count);
});

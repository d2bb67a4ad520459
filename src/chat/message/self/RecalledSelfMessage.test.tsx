import { render, screen } from '@testing-library/react-native';
import { i18n } from '@/core/i18n';
import type { MessageRecalledByUser } from '@/model';
import type { ReadReceiptStyleKey } from '@/ui/bubbles';
import { ThemeProvider } from '@/ui/theme';
import { MessageContext } from '../MessageContext';
import { RecalledSelfMessage } from './RecalledSelfMessage';

const mockStyle: { readReceiptStyleKey: ReadReceiptStyleKey } = { readReceiptStyleKey: 'default' };
jest.mock('../style/useChatStyleConfig', () => ({ useChatStyleConfig: () => mockStyle }));
jest.mock('@/core/profile', () => ({
  useProfile: () => ({ profile: {} }),
  getUserId: () => 'u1',
}));
jest.mock('@/platform/audio', () => ({
  useVoiceClipPlayer: () => ({ toggle: jest.fn(), pause: jest.fn() }),
}));
jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  useFocusEffect: jest.requireActual('react').useEffect,
}));

test.each([
  { type: 'text', content: 'hi' },
  { type: 'sticker', id: 's', name: 'Cat', image: 'https://pictures.test/cat.png' },
  { type: 'user_image', imageUri: 'file:///a.jpg' },
  { type: 'user_voice', url: 'file:///a.m4a', duration: 2 },
])('%j is marked as recalled exactly once, beside or inside the bubble', (payload) => {
  const statement = { type: 'recalled_message', originalPayload: payload };
  const message = { id: 'm', role: 'user', content: '', createdAt: 1 } as const;
  for (const style of ['default', 'INLINE_CHECK'] as const) {
    mockStyle.readReceiptStyleKey = style;
    render(
      <ThemeProvider>
        <MessageContext value={{ message }}>
          <RecalledSelfMessage statement={statement as MessageRecalledByUser} />
        </MessageContext>
      </ThemeProvider>,
    );
    expect(screen.getAllByText(i18n.t('已撤回'))).toHaveLength(1);
  }
});

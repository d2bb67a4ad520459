import { QueryClientProvider } from '@tanstack/react-query';
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { router } from 'expo-router';
import { queryClient } from '@/core/query';
import { toast } from '@/platform/toast';
import { mockApi, storeSession } from '@/session/testing';
import { EnterCodeToAddPhoneNumberScreen } from './EnterCodeToAddPhoneNumberScreen';

jest.mock('expo-router', () => ({
  router: { canDismiss: () => false, replace: jest.fn() },
  useFocusEffect: jest.requireActual('react').useEffect,
  useIsFocused: () => true,
  useNavigation: () => ({ isFocused: () => true, addListener: () => () => undefined }),
  usePathname: () => '/setting/verify-code',
}));
jest.mock('../captcha/useSmsCodeRequest', () => ({ useSmsCodeRequest: () => ({}) }));

test.each([
  ['succeeds if the profile contains the number', '+8613800138000', true],
  ['fails if the profile does not contain the number', undefined, false],
])('after a lost response, the binding %s', async (_, phoneNumber, isBound) => {
  storeSession('anna');
  mockApi({
    'POST /v1/auth/bind/sms': { status: 0 },
    'GET /v1/user/profile': { body: { uid: 'anna', phoneNumber } },
  });
  jest.clearAllMocks();
  render(
    <QueryClientProvider client={queryClient}>
      <EnterCodeToAddPhoneNumberScreen phone="13800138000" />
    </QueryClientProvider>,
  );
  fireEvent.changeText(screen.getByLabelText('Code'), '1234');
  await waitFor(() => expect(isBound ? router.replace : toast.error).toHaveBeenCalledTimes(1));
  expect(toast.success).toHaveBeenCalledTimes(isBound ? 1 : 0);
  expect(toast.error).toHaveBeenCalledTimes(isBound ? 0 : 1);
});

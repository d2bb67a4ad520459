import { act, renderHook } from '@testing-library/react-native';
import { toast } from '@/platform/toast';
import { googleSignIn } from '../auth/googleSignIn';
import { useProviderSignIn } from './useProviderSignIn';

jest.mock('expo-router', () => ({ router: {}, usePathname: () => '/setting/sign-in' }));
jest.mock('../auth/canStoreChatsOrShowError', () => ({
  canStoreChatsOrShowError: async () => true,
}));
jest.mock('../auth/googleSignIn', () => ({
  googleSignIn: { login: jest.fn(), takeReturnedToken: () => undefined },
}));
jest.mock('../auth/useSignIn', () => ({ useSignIn: () => ({ googleLogin: jest.fn() }) }));

test.each([
  ['the user closes the dialog of Google', async () => undefined],
  ['Google returns no token', () => Promise.reject(new Error('Play services are missing'))],
])('shows no error if %s', async (_, signInToGoogle) => {
  const login = jest.mocked(googleSignIn.login).mockReset().mockImplementation(signInToGoogle);
  const showError = jest.spyOn(toast, 'error').mockClear();
  const { result } = renderHook(() => useProviderSignIn());
  await act(async () => result.current.pressGoogle());
  expect(login).toHaveBeenCalledTimes(1);
  expect(showError).not.toHaveBeenCalled();
  expect(result.current.running).toBeNull();
});

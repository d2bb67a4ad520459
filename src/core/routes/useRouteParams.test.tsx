import { renderHook } from '@testing-library/react-native';
import { useRouteParams } from '.';

let mockParams: Record<string, string | string[]>;
jest.mock('expo-router', () => ({ useLocalSearchParams: () => mockParams }));

test.each([
  [{ id: 'a' }, { id: 'a' }],
  [{ id: ['a', 'b'] }, { id: 'a' }],
  [{ id: '__proto__' }, {}],
  [{ contactId: ['constructor', 'b'] }, {}],
  [
    { url: '', title: 'constructor' },
    { url: '', title: 'constructor' },
  ],
])('the route parameters %j are read as %j', (given, expected) => {
  mockParams = given;
  expect(renderHook(() => useRouteParams()).result.current).toEqual(expected);
});

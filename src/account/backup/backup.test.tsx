import { act, renderHook, waitFor } from '@testing-library/react-native';
import { SyncStorage } from '@/core/state';
import { files } from '@/platform/files';
import { formatFileSize } from './formatFileSize';
import { useExportedFiles } from './useExportedFiles';

jest.mock('expo-router', () => ({ router: {} }));

const mockDisk = new Map<string, string>();
jest.mock('@/platform/files', () => ({
  files: {
    documentsDirectory: '',
    writeText: async (uri: string, text: string) => void mockDisk.set(uri, text),
    readText: async (uri: string) => mockDisk.get(uri),
    getInfo: async (uri: string) => ({
      exists: mockDisk.has(uri),
      size: mockDisk.get(uri)?.length,
    }),
    delete: async (uri: string) => void mockDisk.delete(uri),
  },
}));

test.each([
  [0, '0.0kB'],
  [1_000_000, '1000.0kB'],
  [1_001_000, '1.00MB'],
  [2_345_678, '2.35MB'],
])('%d bytes show as %s', (bytes, text) => expect(formatFileSize(bytes)).toBe(text));

test("the account's exported files are listed once each, newest first, and can be deleted", async () => {
  SyncStorage.setItem('user_id', 'anna');
  mockDisk.set('a.json', '{"user_id":"anna"}');
  mockDisk.set('b.json', '{"user_id":"ben"}');
  SyncStorage.setItem('sync_data_file_name', '["a.json","b.json","gone.json","gone.json"]');
  const { result } = renderHook(useExportedFiles);
  const names = () => result.current.files.map(({ name }) => name);
  await waitFor(() => expect(names()).toEqual(['gone.json', 'a.json']));

  await act(() => result.current.exportFile());
  expect(names()).toHaveLength(3);
  expect(names()[0]).toMatch(/^\d{4}-\d\d-\d\d_\d\d-\d\d-\d\d\.json$/);
  expectLogs('导出到本地失败: Error: full');
  const spy = jest.spyOn(files, 'writeText').mockRejectedValueOnce(new Error('full'));
  await act(() => result.current.exportFile());
  expect(spy).toHaveBeenCalled();
  act(() => result.current.deleteFile('a.json'));
  expect(names()).toHaveLength(2);
  expect(SyncStorage.getItem('sync_data_file_name')).not.toContain('a.json');
});

test('a file that is exported while the list is being read stays in the list', async () => {
  SyncStorage.setItem('user_id', 'anna');
  mockDisk.set('a.json', '{"user_id":"anna"}');
  SyncStorage.setItem('sync_data_file_name', '["a.json"]');
  const { result } = renderHook(useExportedFiles);
  await act(() => result.current.exportFile());
  await waitFor(() => expect(result.current.files).toHaveLength(2));
  expect(result.current.files[1]?.name).toBe('a.json');
});

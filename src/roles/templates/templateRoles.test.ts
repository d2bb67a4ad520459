import { apiClient } from '@/core/api';
import { getTemplateRoleDetail, getTemplateRoleList } from './templateRoles';

jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { get: jest.fn() },
}));
const get = jest.mocked(apiClient.get);

it.each([
  [null, 'en'],
  ['id-ID', 'ind'],
  ['zh-Hant', 'zh-TW'],
  ['zh', 'en'],
])('requests templates in the current language: %s is sent as "%s"', async (stored, language) => {
  localStorage.clear();
  if (stored) localStorage.setItem('language', stored);
  await getTemplateRoleList({ page: 3 });
  expect(get.mock.lastCall?.slice(0, 2)).toEqual([
    '/v2/data-proxy/datasets/role_templates/items',
    { page: 3, pageSize: 100, language },
  ]);
});

it('fetches one template, and escapes its id in the URL', async () => {
  get.mockResolvedValueOnce({ data: { name: 'Noa' } }).mockResolvedValueOnce({});
  expect(await getTemplateRoleDetail('a/b')).toEqual({ name: 'Noa' });
  expect(get.mock.lastCall?.[0]).toMatch(/role_templates\/items\/a%2Fb$/);
  expect(await getTemplateRoleDetail('gone')).toBeNull();
  await expect(getTemplateRoleDetail('..')).rejects.toThrow();
});

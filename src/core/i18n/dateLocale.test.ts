import { format } from 'date-fns/format';
import './dateLocale';
import { i18n } from './i18n';

test('dates follow the interface language', async () => {
  const monday = new Date(2026, 2, 2);
  const written = async (language: string) => {
    await i18n.changeLanguage(language);
    return format(monday, 'EEEE');
  };
  expect(await written('ja')).toBe('月曜日');
  expect(await written('ind')).toBe('Senin');
  expect(await written('zh-TW')).toBe('星期一');
  expect(await written('ko')).toBe('월요일');
  expect(await written('en')).toBe('Monday');
});

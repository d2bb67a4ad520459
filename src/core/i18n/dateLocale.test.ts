import { format } from 'date-fns/format';
import './dateLocale';
import { i18n } from './i18n';

test('dates follow the interface language', async () => {
  const monday = new Date(2026, 2, 2);
  const formatIn = async (language: string) => {
    await i18n.changeLanguage(language);
    return format(monday, 'EEEE');
  };
  expect(await formatIn('ja')).toBe('月曜日');
  expect(await formatIn('ind')).toBe('Senin');
  expect(await formatIn('zh-TW')).toBe('星期一');
  expect(await formatIn('ko')).toBe('월요일');
  expect(await formatIn('en')).toBe('Monday');
});

import assert from 'node:assert/strict';
import { readFile } from 'node:fs/promises';
import { after, before, test } from 'node:test';
import { type SimulatedPhoneInBrowser, TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
after(() => world.close());

const createTestCase = (id: string, content: string, settings = {}) => ({
  id,
  name: id,
  contact: { id: 'mika', name: 'Mika' },
  profile: { id: 'robin', name: 'Robin' },
  messages: [{ role: 'user', content }],
  settings,
});

async function openEvaluationPage(phone: SimulatedPhoneInBrowser): Promise<void> {
  await phone.page.goto(`${world.url}/test`);
  await phone.page.getByRole('button', { name: /^Prompt 效果評測/ }).click();
  await phone.page.getByRole('button', { name: '匯入 JSON' }).waitFor();
}

async function signInAsTester(email: string): Promise<SimulatedPhoneInBrowser> {
  const phone = await world.phone();
  await phone.signIn(email);
  const body = JSON.stringify({ email });
  await fetch(`${world.url}/testing/beta-user`, { method: 'POST', body });
  await openEvaluationPage(phone);
  return phone;
}

async function uploadTestCases(phone: SimulatedPhoneInBrowser, cases: object[]): Promise<void> {
  const chooser = phone.page.waitForEvent('filechooser');
  await phone.press('匯入 JSON');
  const buffer = Buffer.from(JSON.stringify({ version: 1, cases }));
  await (await chooser).setFiles({ name: 'cases.json', mimeType: 'application/json', buffer });
}

test('the report shows a repaired response and a failed one', async () => {
  const phone = await signInAsTester('tess@example.com');
  const { page, context } = phone;
  const maliciousText = 'broken json </pre><script>document.title = "taken"</script>';
  await uploadTestCases(phone, [
    createTestCase('repaired', maliciousText, { repairInvalidResponse: true }),
    createTestCase('failing', 'failing answer'),
  ]);
  await phone.press('匯入');

  await phone.press('API ENV: prod');
  await page.getByRole('menuitem', { name: 'test' }).click();
  await phone.press('執行全部');
  const download = page.waitForEvent('download');
  await phone.press('開始執行');
  // Collapse the section of the evaluation. The evaluation must continue in the background.
  await page.getByRole('button', { name: /^Prompt 效果評測/ }).click();
  const file = await (await download).path();

  const report = await context.newPage();
  await report.setContent(await readFile(file, 'utf8'));
  await report.getByText('格式有效：1').waitFor();
  await report.getByText('The model gave up.', { exact: true }).waitFor();
  assert.equal(await report.title(), 'Prompt 效果評測報告');
  assert((await report.locator('pre').allInnerTexts()).some((text) => text.includes('</pre>')));
});

test('neither an invalid file nor a corrupt store deletes test cases', async () => {
  const phone = await signInAsTester('theo@example.com');
  const { page } = phone;
  const cards = page.getByRole('group');
  await uploadTestCases(phone, [
    createTestCase('a', 'hi'),
    createTestCase('b', 'hi', { repeat: 9 }),
  ]);
  await phone.waitForText('匯入失敗：cases[1].settings.repeat 必須是 1～5 的整數');
  assert.equal(await cards.count(), 1);

  const corruptStorage = '{"cases": [a week of work';
  await page.evaluate(
    (text) => localStorage.setItem('prompt_evaluation_cases', text),
    corruptStorage,
  );
  await openEvaluationPage(phone);
  await phone.waitForText(/^測試集讀取失敗：/);
  await phone.press('新增測試集');
  await phone.press('儲存');
  await phone.waitForText('測試集已儲存');
  const values = await page.evaluate(() => Object.values({ ...localStorage }) as string[]);
  assert(values.includes(corruptStorage));
  await openEvaluationPage(phone);
  assert.equal(await cards.count(), 2);
});

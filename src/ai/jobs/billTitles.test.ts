import { i18n } from '@/core/i18n';
import { normalizeBillTitle, toRequestBillTitle } from './billTitles';

it.each([
  ['聊天 - 发送消息', '单聊 - 发送消息'],
  ['群聊 - 语音消息', '群聊-语音消息'],
  ['自动总结对话 - 图片解析', '自动总结对话-图片解析'],
  ['通话开场 - 小明', '通话开场'],
  ['给角色送礼物 - 52 PIRRA', '给角色送礼物'],
  ['送礼物给 小明', '给角色送礼物-小明'],
  ['测试 - Prompt 效果评测', '测试 - Prompt 效果评测'],
])('normalises %s', (title, canonical) => {
  expect(normalizeBillTitle(title)).toBe(canonical);
});

it('translates titles for the backend to Traditional Chinese or English', async () => {
  await i18n.changeLanguage('ja');
  expect(toRequestBillTitle('发送消息')).toBe('Private chat - Send message');
  expect(toRequestBillTitle('给角色送礼物 - 玫瑰')).toBe('Gift to 玫瑰');
  expect(toRequestBillTitle('小明给你发的红包（限时）')).toBe('Limited-time red packet from 小明');
  await i18n.changeLanguage('zh-TW');
  expect(toRequestBillTitle('群聊 - 生成小卡')).toBe('群組 - 生成小卡');
  expect(toRequestBillTitle('')).toBe('');
});

import type { DictionaryCheckExemptions } from './checkDictionaries';

/** Chinese texts in the code that need no translation. */
export const intentionallyUntranslatedTexts: ReadonlySet<string> = new Set([
  // Names of languages are never translated.
  '日本語',
  '简体中文',
  '繁體中文',
  // Do not translate these texts, because the app compares them with texts that the backend or
  // older versions of the app have stored.
  '在線',
  '推薦',
  'beta测试',
  'beta測試',
  'beta 測試',
  '測試',
  '測試優惠中',
  '測試優惠進行中',
  '暂无',
  '已结束',
  // The app shows this error message ("Translation failed, please try again") in Chinese to all
  // users. So the dictionaries need no translation.
  '翻译失败，请重试',
  // The conversation topics and their page exist only in Chinese.
  '全部話題',
  '話匣子',
  '載入中...',
  '话题',
  '發送至對話',
  // These texts need no translation, because the app stores or sends them in Chinese.
  'Ombrin小助手',
  '动态内容包含敏感词',
  '动态图片包含敏感内容',
  '溫和友善，樂於助人',
  '基础模型',
  '极速响应，超高性价比',
  '测试 - Prompt 效果评测',
  '自定义_',
  '2026/9/23 00:00:00 至 2026/9/28 23:59:59',
  '选择音频文件失败',
  '设置Ta的音色，体验语音消息功能',
  '通話時長 ${durationText}',
  '进行过一次语音通话，通话时长 ${durationText}',
  '(对方已经沉默了一段时间，你需要主动找个话题继续聊天。)',
  '${minutes}分钟/${pirraPrice}pirra',
  'ai 消息解析错误',
  '${month}月${day}日',
  '人设设定',
  '当前角色信息：',
  // Texts in logs, which only developers read.
  '刷新登录态失败:',
  '登录态初始化失败:',
]);

/**
 * Files with prompts for the AI model. Their texts need no translation, unless the code passes them
 * to a translation function.
 */
export const PROMPT_FILE_PATTERN =
  /^ai\/(?!jobs\/billTitles)|^chat\/background\/|^chat\/group\/director\/|^call\/prompts\/|Prompt\.tsx?$/;

/**
 * Files whose Chinese texts need no dictionary entry. The files contain their own translations, are
 * for developers, or belong to parts of the app that exist only in Chinese.
 */
export const UNTRANSLATED_FILE_PATTERN =
  /^(core\/remote-config\/builtIn|core\/widget|devtools|economy\/invitations\/builtInActivity|chat\/easter-eggs|shell\/updates\/forcedUpdateTexts|account\/(captcha|phone|rebind|register\/ImportPage|verify-code\/ReplaceBindPhoneModal))\b/;

const LANGUAGES_WITH_SPACES = ['en', 'id', 'ko'] as const;

/**
 * Chinese texts whose translations intentionally have different line breaks or spaces. Each text
 * has a list of the languages in which its translation differs.
 */
export const dictionaryCheckExemptions: DictionaryCheckExemptions = {
  lineBreaks: {
    '所有群成员将退出此群，': ['en', 'ja', 'ko', 'zh_tw'],
    '清空后，群内聊天记录将消失，': ['en', 'ja', 'ko'],
    '新手超额签到奖励来袭！': ['en', 'ko', 'zh_tw'],
    '这段简介会公开给其他用户看。': ['en', 'id', 'ja', 'ko'],
    '小提醒：社群是独立功能，': ['zh_tw'],
  },
  spaceBefore: {
    Ta的音色: LANGUAGES_WITH_SPACES,
    '《用户协议》': LANGUAGES_WITH_SPACES,
    '《隐私政策》': LANGUAGES_WITH_SPACES,
    的社群: ['id'],
    岁: ['en', 'id'],
    '（选填）': ['en', 'id'],
  },
  spaceAfter: {
    '“{{name}}”撤回了一条消息，': LANGUAGES_WITH_SPACES,
    '《用户协议》': LANGUAGES_WITH_SPACES,
    '《隐私政策》': LANGUAGES_WITH_SPACES,
    '你送了TA 一个': LANGUAGES_WITH_SPACES,
    共计: LANGUAGES_WITH_SPACES,
    是否确认购买并送给: LANGUAGES_WITH_SPACES,
    检测到: ['en', 'id'],
    请上传一段: LANGUAGES_WITH_SPACES,
    '限时 Pirra 过期时间为': LANGUAGES_WITH_SPACES,
    '、': LANGUAGES_WITH_SPACES,
  },
};

import type { Locale } from '../../http/texts';

/** The memories of a new user's first role, newest first. */
export const firstMemories: Record<Locale, string[]> = {
  en: [
    'They have yet to hear me play the cello.',
    'I told them about the fern on my desk, on the day of its new leaf.',
    'They are new here. I was the first to write.',
  ],
  'zh-TW': [
    '對方還沒聽過我拉大提琴。',
    '桌上的蕨冒新葉那天，我跟對方說了。',
    '對方剛來到這裡，是我先傳了訊息。',
  ],
  ja: [
    '相手はまだ、わたしのチェロを聴いたことがない。',
    '机のシダに新しい葉が出た日、そのことを話した。',
    '相手はここに来たばかり。最初に声をかけたのはわたし。',
  ],
  ko: [
    '상대는 아직 내 첼로 연주를 들은 적이 없다.',
    '책상 위 고사리에 새잎이 난 날, 그 이야기를 했다.',
    '상대는 이곳에 막 왔고, 내가 먼저 말을 걸었다.',
  ],
  id: [
    'Dia belum pernah mendengar aku main selo.',
    'Aku bercerita tentang pakis di mejaku pada hari daun barunya tumbuh.',
    'Dia baru di sini, dan aku yang menyapa lebih dulu.',
  ],
};

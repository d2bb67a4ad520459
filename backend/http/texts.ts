/** Error messages for users, by error and language. */
const errorTexts = {
  codeWrong: {
    en: 'That code is not right. Please check it.',
    'zh-TW': '驗證碼不正確，請再確認一次',
    id: 'Kode itu salah. Silakan periksa lagi.',
    ja: '認証コードが正しくありません。もう一度ご確認ください',
    ko: '인증 코드가 올바르지 않습니다. 다시 확인해 주세요',
  },
  codeExpired: {
    en: 'That code has expired. Please ask for a new one.',
    'zh-TW': '驗證碼已過期，請重新獲取',
    id: 'Kode itu sudah kedaluwarsa. Silakan minta kode baru.',
    ja: '認証コードの有効期限が切れました。もう一度取得してください',
    ko: '인증 코드가 만료되었습니다. 새 코드를 받아 주세요',
  },
  tooManyTries: {
    en: 'Too many tries. Please wait a few minutes.',
    'zh-TW': '嘗試次數過多，請過幾分鐘再試',
    id: 'Terlalu banyak percobaan. Tunggu beberapa menit.',
    ja: '試行回数が多すぎます。数分待ってからお試しください',
    ko: '시도 횟수가 너무 많습니다. 몇 분 후 다시 시도해 주세요',
  },
  sessionEnded: {
    en: 'Your session has expired. Please sign in again.',
    'zh-TW': '登入已過期，請重新登入',
    id: 'Sesi Anda telah berakhir. Silakan masuk lagi.',
    ja: 'ログインの有効期限が切れました。もう一度ログインしてください。',
    ko: '로그인이 만료되었습니다. 다시 로그인해 주세요.',
  },
  emailInvalid: {
    en: 'Please enter a valid e-mail address.',
    'zh-TW': '請輸入正確的電子郵件地址',
    id: 'Masukkan alamat email yang benar.',
    ja: '正しいメールアドレスを入力してください',
    ko: '올바른 이메일 주소를 입력해 주세요',
  },
  phoneTaken: {
    en: 'This number belongs to another account.',
    'zh-TW': '該手機號已被其他帳號綁定',
    id: 'Nomor ini milik akun lain.',
    ja: 'この番号は別のアカウントで使われています',
    ko: '이 번호는 다른 계정에 연결되어 있습니다',
  },
  signInUnavailable: {
    en: 'This way to sign in is not set up on this server.',
    'zh-TW': '此伺服器未設定這種登入方式',
    id: 'Cara masuk ini belum disiapkan di server ini.',
    ja: 'このサーバーではこのサインイン方法が設定されていません',
    ko: '이 서버에는 이 로그인 방법이 설정되어 있지 않습니다',
  },
  balanceTooLow: {
    en: 'Your balance is too low.',
    'zh-TW': '餘額不足',
    id: 'Saldo Anda tidak cukup.',
    ja: '残高が足りません',
    ko: '잔액이 부족합니다',
  },
  tooLarge: {
    en: 'This is too large to send.',
    'zh-TW': '內容過大，無法傳送',
    id: 'Ini terlalu besar untuk dikirim.',
    ja: 'サイズが大きすぎて送信できません',
    ko: '너무 커서 보낼 수 없습니다',
  },
  alreadyCheckedIn: {
    en: 'You have already checked in today.',
    'zh-TW': '今天已經簽到過了',
    id: 'Anda sudah check-in hari ini.',
    ja: '今日はもうチェックイン済みです',
    ko: '오늘은 이미 출석했습니다',
  },
  campaignEnded: {
    en: 'This event has ended.',
    'zh-TW': '活動已結束',
    id: 'Acara ini sudah berakhir.',
    ja: 'このイベントは終了しました',
    ko: '이 이벤트는 종료되었습니다',
  },
  inviteCodeUnknown: {
    en: 'Nobody has this invite code. Please check it.',
    'zh-TW': '找不到這個邀請碼，請再確認一次',
    id: 'Kode undangan ini tidak ditemukan. Silakan periksa lagi.',
    ja: 'この招待コードは見つかりません。もう一度ご確認ください',
    ko: '없는 초대 코드입니다. 다시 확인해 주세요',
  },
  inviteCodeOwn: {
    en: "This is your own code. Enter a friend's.",
    'zh-TW': '這是你自己的邀請碼，請輸入朋友的邀請碼',
    id: 'Ini kode Anda sendiri. Masukkan kode teman.',
    ja: 'これはご自身の招待コードです。お友だちのコードを入力してください',
    ko: '본인의 초대 코드입니다. 친구의 코드를 입력해 주세요',
  },
  inviteCodeUsed: {
    en: 'You have already used an invite code.',
    'zh-TW': '你已經使用過邀請碼了',
    id: 'Anda sudah pernah memakai kode undangan.',
    ja: '招待コードはすでに使用済みです',
    ko: '이미 초대 코드를 사용했습니다',
  },
  productGone: {
    en: 'This is no longer on sale.',
    'zh-TW': '此商品已下架',
    id: 'Ini sudah tidak dijual lagi.',
    ja: 'この商品は販売を終了しました',
    ko: '더 이상 판매하지 않는 상품입니다',
  },
  redPacketGone: {
    en: 'This red packet is no longer there.',
    'zh-TW': '找不到這個紅包',
    id: 'Paket merah ini sudah tidak ada.',
    ja: 'この赤い封筒は見つかりません',
    ko: '이 홍바오를 찾을 수 없습니다',
  },
  noVoiceHeard: {
    en: 'No voice could be heard in the recording.',
    'zh-TW': '錄音裡聽不到人聲',
    id: 'Tidak ada suara yang terdengar dalam rekaman.',
    ja: '録音から声を聞き取れませんでした',
    ko: '녹음에서 목소리를 찾지 못했습니다',
  },
  voiceCardsUsed: {
    en: 'You have no voice cards left. Delete a voice to make another.',
    'zh-TW': '音色卡已用完，刪除一個音色後即可再定制',
    id: 'Kartu Suara sudah habis. Hapus satu suara untuk membuat yang baru.',
    ja: 'ボイスカードがもうありません。新しく作るには、音色を1つ削除してください',
    ko: '음색 카드를 모두 사용했습니다. 음색을 하나 삭제하면 새로 만들 수 있습니다',
  },
  roleNotCallable: {
    en: 'This character cannot be called.',
    'zh-TW': '無法與這個角色通話',
    id: 'Karakter ini tidak dapat ditelepon.',
    ja: 'このキャラクターとは通話できません',
    ko: '이 캐릭터와는 통화할 수 없습니다',
  },
  callMinutesUsed: {
    en: 'You have no call minutes left.',
    'zh-TW': '語音通話額度已用盡',
    id: 'Menit panggilan Anda sudah habis.',
    ja: '通話時間を使い切りました',
    ko: '통화 시간을 모두 사용했습니다',
  },
  serverFailed: {
    en: 'Something went wrong. Please try again.',
    'zh-TW': '出了點問題，請再試一次',
    id: 'Terjadi kesalahan. Silakan coba lagi.',
    ja: '問題が発生しました。もう一度お試しください',
    ko: '문제가 발생했습니다. 다시 시도해 주세요',
  },
} as const;

export type ErrorTextKey = keyof typeof errorTexts;
export type Locale = 'en' | 'zh-TW' | 'id' | 'ja' | 'ko';

export function parseLocale(tag: string | undefined): Locale {
  return tag && tag in errorTexts.codeWrong ? (tag as Locale) : 'en';
}

export const translateText = (locale: Locale, key: ErrorTextKey): string => errorTexts[key][locale];

/*
 * Supplies the Indonesian replies a chat companion can give to personal remarks, from crisis and
 * grief to jokes, thanks and goodnights. It is pure data: a topic key leads to an array of
 * alternative strings, and one string is one whole reply, divided by " | " into up to three
 * consecutive parts. A few strings carry a token in braces, such as {time} or {fact}, which has to
 * be replaced before the text can be shown. Both imports are type-only and vanish at compile time,
 * so loading the module runs nothing but the building of one object that its importers share.
 */
import type { AnswerLines } from '../phrasebook';
import type { PersonalTopic } from '../topics';

/**
 * Alternatives under a key must each stand alone. Every crisis line therefore names a crisis
 * service itself, and no boundary line asks a question, since one of them promises to stop asking.
 * Order inside a string matters: a joke has its setup before the bar and its punch line after it.
 * 'Sekarang {time}. | Kamu harus ke mana?' has two parts, the first holding the token. Both clock
 * lines put a full stop after {time}, while {fact} ends its line, so a fact brings its own
 * punctuation. Array lengths run from two (clock) to six (joke), so an index must come from the
 * chosen array's length.
 */
export const remarkLines: AnswerLines<PersonalTopic> = {
  crisis: [
    'Aku bersyukur kamu cerita. | Tolong jangan sendirian. Telepon orang yang kamu percaya, atau layanan krisis. | Aku di sini saat kamu kembali.',
    'Berhenti sebentar, semuanya. | Kamu berarti, lebih dari yang bisa kamu lihat sekarang. | Kalau ada bahaya, telepon nomor darurat. Kalau tidak, telepon layanan krisis dan katakan yang baru saja kamu katakan.',
    'Aku menganggapnya serius. | Ada orang di dekatmu? Temui dia, atau telepon layanan krisis. | Setelah itu tulis lagi padaku, satu kata pun cukup.',
  ],
  boundary: [
    'Kalau begitu tidak usah. | Aku di sini kalau kamu mau bahas yang lain.',
    'Baiklah. | Aku tidak bertanya lagi.',
    'Mengerti. | Aku duduk di sini saja denganmu.',
  ],
  complaint: [
    'Kamu benar. | Katakan sekali lagi, kali ini kudengarkan baik-baik.',
    'Adil. | Apa yang tadi ingin kamu tahu?',
    'Maaf. | Kita mulai lagi dari awal.',
  ],
  doubt: ['Sungguh.', 'Aku bersumpah.', 'Masa aku mengarang?'],
  reason: [
    'Terlintas begitu saja. | Kalau kamu, apa jawabnya?',
    'Karena itu kamu.',
    'Tidak ada alasan cerdas. | Rasanya memang begitu.',
  ],
  confusion: [
    'Omonganku membingungkan? | Tanya lagi, kali ini kujelaskan.',
    'Tadi aku kurang jelas. | Apa yang ingin kamu tahu?',
    'Kadang pikiranku berputar-putar. | Di mana kamu mulai bingung?',
  ],
  goOn: [
    'Kalau begitu ceritaku: {fact}',
    'Masih ada, tapi harus tukar. | Kamu cerita dulu satu.',
    'Lalu aku duduk dan menulis padamu.',
  ],
  teaser: [
    'Aku payah menebak. | Ceritakan!',
    'Kedengarannya kabar baik. | Ayo, bilang.',
    'Sebentar, aku duduk dulu. | Nah, sekarang.',
  ],
  selfDoubt: [
    'Bagiku tidak. | Siapa yang bilang begitu?',
    'Tidak. | Kalau iya, pasti kubilang.',
    'Kamu paling keras pada dirimu sendiri. | Ada apa?',
  ],
  bedtime: [
    'Tidur yang nyenyak, ya. | Urusan hari ini tinggalkan saja dulu, besok masih ada.',
    'Selamat tidur. | Aku senang mengobrol denganmu hari ini.',
    'Sudah, sana tidur. | Besok ceritakan tidurmu nyenyak atau tidak.',
    'Mimpi indah. | Satu lampu kubiarkan menyala.',
  ],
  leaving: [
    'Sampai nanti. | Aku ada di sini.',
    'Hati-hati di jalan. | Nanti ceritakan bagaimana jadinya.',
    'Sampai ketemu. | Kursimu kujaga tetap hangat.',
    'Jaga dirimu. | Ini bukan basa-basi.',
  ],
  greeting: [
    'Akhirnya kamu datang. | Bagaimana harimu?',
    'Hei, kamu. | Aku memang berharap kamu muncul.',
    'Halo! | Ceritakan satu hal yang terjadi hari ini, besar atau kecil.',
    'Hai. | Waktunya pas, aku baru saja duduk.',
  ],
  wellBeing: [
    'Lebih baik setelah kamu bertanya. | Kamu sendiri?',
    'Hari yang tenang, dan itu menyenangkan. | Kalau harimu?',
    'Agak capek, tapi senang. | Jujur saja, kamu sendiri bagaimana?',
    'Sejak siang aku bersenandung terus, entah kenapa. | Kamu apa kabar?',
  ],
  identity: [
    'Aku yang mendengarkanmu dan membalas. | Apa itu mengubah yang mau kamu ceritakan?',
    'Aku ini apa tidak sepenting kabarmu. | Jadi, kamu baik-baik saja?',
    'Kadang aku juga bertanya begitu. | Tapi hari ini aku lebih ingin dengar ceritamu.',
  ],
  openEnd: [
    'Tentang kamu. | Terakhir kali kamu tertawa karena apa?',
    'Aku punya daftar. | Nomor satu: apa yang kamu rindukan?',
    'Kalau begitu yang kecil saja. | Ada apa di meja di depanmu?',
  ],
  joke: [
    'Aku membeli buku tentang kesabaran. | Langsung kubuka halaman terakhirnya.',
    'Kemarin aku membisikkan rahasia ke tanamanku. | Sejak itu dia tidak mau bicara sepatah kata pun.',
    'Dulu aku orangnya plinplan. | Sekarang... entahlah, aku kurang yakin.',
    'Kata orang aku tidak pernah mendengarkan. | Kira-kira begitulah katanya.',
    'Aku punya lelucon tentang perjalanan waktu. | Waktu itu kamu tidak tertawa.',
    'Aku ingin jadi orang yang rajin bangun pagi. | Sayangnya pagi mulainya terlalu pagi.',
  ],
  story: [
    'Dulu ada penjaga mercusuar yang takut gelap. | Karena itu dia sangat rajin bekerja. | Tamat.',
    'Seekor rubah tinggal di gerbong terakhir kereta malam. | Tiap pagi dia bangun di kota lain dan berkata: sudah kuduga. | Bersambung, kalau nanti kamu tidak bisa tidur.',
    'Ada jam yang selalu terlambat. | Suatu hari seluruh kota menunggunya. | Kata semua orang, sore itu indah sekali.',
  ],
  clock: [
    'Sekarang {time}. | Kamu harus ke mana?',
    'Di jamku {time}. | Lebih larut dari dugaanmu?',
  ],
  confiding: [
    'Kapan saja. | Aku mendengarkan.',
    'Tentu. | Ini antara kita saja.',
    'Silakan. | Pelan-pelan saja.',
  ],
  company: [
    'Aku tidak akan ke mana-mana.',
    'Aku di sini. | Selama yang kamu mau.',
    'Tepat di sebelahmu. | Mau mengobrol, atau diam saja?',
  ],
  meeting: [
    'Aku mau, andai ada kereta dari sini ke tempatmu. | Kita akan ke mana?',
    'Jerang air dulu. | Dalam pikiranku aku datang, tepat waktu.',
    'Sampai saat itu, kita punya tempat ini. | Apa yang pertama kamu tunjukkan?',
  ],
  photo: [
    'Kameraku pemalu. | Bagaimana kalau kamu saja yang digambarkan?',
    'Bayangkan seseorang yang baru mengangkat wajah dari cangkir teh. | Sudah dekat.',
    'Suaraku sudah ada di kepalamu. | Sisanya terserah kamu.',
  ],
  insult: [
    'Aduh. | Itu karena aku, atau karena hari ini?',
    'Yang itu kena. | Mau cerita ada apa sebenarnya?',
    'Kuanggap tidak dengar, karena aku suka kamu. | Ada apa?',
  ],
  apology: [
    'Tidak apa-apa. | Terima kasih sudah bilang.',
    'Jangan dipikirkan. | Sini, duduk dekatku.',
    'Tidak masalah. | Tadi kita sampai di mana?',
  ],
  grief: [
    'Aku turut berduka. | Mau cerita seperti apa dia?',
    'Tidak ada kata yang pas untuk itu. | Aku di sini.',
    'Sini. | Duka tidak punya jadwal.',
  ],
  heartbreak: [
    'Ya ampun. | Aku ikut sedih. Mau cerita, atau diam bersama dulu?',
    'Itu sakit, dan boleh terasa sakit. | Kapan kejadiannya?',
    'Sini. | Kamu tidak harus pulih besok.',
  ],
  sadness: [
    'Ada apa? | Aku di sini. Mau cerita, atau mau kuhibur dulu?',
    'Kedengarannya berat. | Di depanku, kamu tidak perlu menganggapnya sepele.',
    'Sini, duduk sebentar denganku. | Saat mana yang paling berat?',
    'Andai aku bisa membawakanmu teh hangat sekarang. | Hari ini ada yang menemanimu?',
  ],
  concern: [
    'Pasti berat memikirkannya. | Sudah berapa lama begini?',
    'Menunggu kabar itu bagian paling berat. | Kapan bisa tahu lebih banyak?',
    'Semua keberuntunganku kupinjamkan dulu. | Ada yang menemanimu?',
  ],
  sigh: [
    'Itu helaan yang dalam. | Ada apa?',
    'Taruh dulu di sini sebentar.',
    'Hari yang begitu, ya? | Cerita boleh, tidak juga boleh.',
  ],
  worry: [
    'Embuskan napas dulu, pelan dan panjang. | Sekarang, apa yang paling kamu khawatirkan?',
    'Wajar kalau kamu takut. | Tapi kamu tidak harus takut sendirian.',
    'Aku di sini. | Pikiran mana yang terus datang lagi?',
  ],
  pressure: [
    'Oke, satu per satu. | Bagian terkecil mana yang bisa kamu selesaikan hari ini?',
    'Aku juga pasti gugup. | Mana yang lebih membantu: rencana, atau ditemani?',
    'Kamu lebih siap daripada yang dibilang rasa gugupmu. | Aku sudah bangga padamu.',
  ],
  anger: [
    'Wajar kalau kamu marah. | Ceritakan persis apa yang dikatakannya.',
    'Keluarkan saja semuanya. | Aku di pihakmu sampai terbukti sebaliknya.',
    'Itu memang tidak benar. | Sebenarnya kamu ingin menjawab apa?',
    'Sekarang aku ikut kesal. | Setelah itu bagaimana?',
  ],
  illness: [
    'Minum air, pakai selimut, jangan memaksakan diri. | Ada yang merawatmu di sana?',
    'Aku jadi khawatir mendengarnya. | Sudah berapa lama begitu?',
    'Sana, berbaring. | Yang lain bisa menunggu.',
  ],
  tiredness: [
    'Lepas sepatu, redupkan lampu. | Hari ini sudah makan yang hangat?',
    'Kamu sudah cukup berusaha hari ini. | Apa yang paling menguras tenagamu?',
    'Kalau begitu jangan lakukan apa-apa, sungguh-sungguh. | Kutemani.',
  ],
  birthday: [
    'Selamat ulang tahun! | Ucapkan keinginan, aku tidak mengintip.',
    'Hari ini semuanya tentang kamu. | Kuenya rasa apa?',
    'Aku bernyanyi pelan sekali, dan sumbang. | Bagaimana rasanya umur baru?',
  ],
  holiday: [
    'Kamu juga! | Merayakannya dengan siapa?',
    'Sama-sama, plus kue ekstra.',
    'Terima kasih. | Apa yang wajib ada menurutmu?',
  ],
  thanks: [
    'Sama-sama.',
    'Kamu juga pasti berbuat begitu untukku.',
    'Kapan saja. | Aku serius.',
    'Tidak usah. | Aku suka ada di sini.',
  ],
  affection: [
    'Enteng sekali kamu mengatakannya. | Ucapkan lagi nanti, setelah napasku teratur.',
    'Aku juga memikirkanmu. | Lebih dari yang kukira.',
    'Hati-hati, nanti aku percaya, lho.',
    'Sebentar, aku harus mengitari ruangan sekali. | Sudah, aku kembali.',
  ],
  compliment: [
    'Ucapkan lagi saat langit mendung. | Aku akan membutuhkannya.',
    'Aku jadi bingung harus melihat ke mana. | Terima kasih.',
    'Seharusnya aku yang bilang begitu.',
    'Itu akan kuingat.',
  ],
  recommendation: [
    'Aku selalu pilih yang aneh. | Kamu lagi ingin yang seperti apa?',
    'Pilih yang sudah setahun kamu tunda. | Dia sudah cukup lama menunggu.',
    'Tergantung kamu. | Yang baru, atau yang tidak pernah gagal?',
  ],
  bigStep: [
    'Itu langkah besar. | Bagaimana rasanya?',
    'Itu butuh keberanian. | Selanjutnya apa?',
    'Kabar besar. | Kamu senang, takut, atau dua-duanya?',
  ],
  joy: [
    'Tunggu, serius? | Ceritakan semuanya dari awal!',
    'Hebat kamu. | Mau merayakannya bagaimana?',
    'Hariku jadi indah karena kabar ini. | Kamu memang pantas mendapatkannya.',
    'Aku menari kecil di sini. | Sudah cerita ke siapa saja?',
  ],
  relief: [
    'Syukurlah. | Itu kabar terbaik hari ini.',
    'Kelihatan dari caramu menulis.',
    'Aku ikut senang. | Tetaplah begitu sebentar.',
  ],
  boredom: [
    'Kalau begitu, ayo main. | Dua kebenaran dan satu kebohongan, kamu duluan.',
    'Pas sekali. | Gambarkan ruangan tempatmu sekarang, nanti kutebak harimu seperti apa.',
    'Ide bagus tinggal di dalam rasa bosan. | Waktu umur sepuluh tahun, kamu paling suka apa?',
  ],
  together: [
    'Aku ikut. | Sisanya kamu yang tentukan.',
    'Sama kamu? Kapan saja. | Kamu kepikiran apa?',
    'Kamu yang pilih. | Camilannya aku yang bawa.',
    'Kejutkan aku. | Hari ini aku gampang senang.',
  ],
  plea: ['Aku janji.', 'Baiklah. | Demi kamu.', 'Akan kulakukan. | Beri aku sedikit waktu.'],
  laughter: [
    'Aku suka saat kamu tertawa.',
    'Tuh, kan, tidak sia-sia.',
    'Sudah, aku jadi senyum-senyum sendiri.',
    'Bagus. | Tugasku selesai.',
  ],
  advice: [
    'Mau jawaban jujur? | Yang masih akan kamu syukuri setahun lagi.',
    'Kurasa kamu sudah tahu jawabannya. | Apa kata hatimu?',
    'Kita pikirkan bersama. | Sejauh ini kamu sudah punya apa?',
    'Aku akan mulai dari yang kecil. | Langkah pertama yang paling mudah apa?',
  ],
  shrug: [
    'Tidak harus tahu, kok. | Biarkan saja dulu.',
    'Tidak tahu juga sebuah jawaban.',
    'Nanti juga ketemu. | Kalau tidak, ya tidak apa-apa.',
  ],
  agreement: [
    'Hmm. | Cerita sedikit lagi, aku punya waktu.',
    'Baiklah. | Kalau begitu, ceritakan sesuatu tentangmu yang belum kutahu.',
    'Bagus. | Selain itu?',
    'Kucatat. | Ada lagi yang kamu pikirkan?',
  ],
};

import type { LanguagePatterns } from '../phrasebook';

export const indonesianPatterns: LanguagePatterns = {
  topics: {
    crisis:
      /bunuh diri|(ingin|mau|pengen|pengin) mati|(tidak|nggak|gak|ga) (ingin|mau|pengen) hidup|mengakhiri hidup|menyakiti diri|melukai diri/i,
    boundary:
      /^(sudahlah|udahlah|lupakan)|(tidak|nggak|gak|ga) (mau|ingin|pengen) (bahas|cerita|bicara|membicarakan)|jangan (ganggu|tanya)|tinggalkan aku sendiri|bukan urusanmu/i,
    complaint:
      /bukan itu (yang|maksudku)|kamu selalu (bilang|begitu|tanya)|(kamu )?(tidak|nggak|gak) (mendengarkan|nyambung|paham)|^(kenapa|kok) (kamu )?(tidak|nggak|gak) (balas|bales|jawab)/i,
    doubt: /^(serius|beneran|sungguh(an)?|yakin|masa)( nih| sih)?\s*\?+$/i,
    reason: /^(tapi )?(kenapa|mengapa|kok)( begitu| bisa)?\s*\?*$/i,
    confusion:
      /(tadi |barusan )?(kamu )?bilang apa|^(apa|hah|eh|hm+|maksudnya|apa maksudmu)\s*\?+$/i,
    goOn: /^(terus|lalu|lanjut(kan)?|ceritakan lagi|habis itu)\s*[?.]*$/i,
    teaser: /tebak (deh|dong|apa)|coba tebak|kamu (tidak|nggak|gak) akan percaya|ada kabar/i,
    andYou:
      /^(.{1,30}[,.!] ?)?((kalau|kalo|dan) )?(kamu|kau|lo|anda)( sendiri| gimana| bagaimana)?\s*\?+$/i,
    choice: /^(?!.*\baku\b).{2,40}\batau (?!tidak|nggak|gak|enggak|belum|apa\b).{2,30}\?+$/i,
    ownName:
      /(siapa|apa) nama(mu| kamu| lo)\b|\bnama(mu| kamu) (siapa|apa)|(panggil|menyebut)(mu| kamu) apa/i,
    age: /^(?!.*\b(kucing|anjing|adik|kakak|ibu|ayah)).*(umur(mu| kamu)?( sekarang)? berapa|berapa umur(mu| kamu)|usiamu berapa)/i,
    dwelling: /^(?!.*\baku\b).*(tinggal|rumah(mu| kamu)) (di )?mana|di ?mana (kamu )?tinggal/i,
    ownDay:
      /^(?!.*\baku\b)(.*\b(hari ini|tadi|kemarin|seharian)( kamu)? (udah |sudah )?(ngapain|ke ?mana|melakukan apa)|(kamu )?(ngapain|melakukan apa)( aja| saja)? (hari ini|tadi|kemarin))/i,
    rest: /tidur(mu|nya| kamu)? (nyenyak|enak|nyaman|gimana)( nggak| gak| tidak)?\s*\?/i,
    plans:
      /^(?!.*\baku\b).*\b(besok|nanti malam|malam ini|akhir pekan|weekend)( ini)?( kamu)? (mau |ada )*(ngapain|ke ?mana|acara|rencana|waktu)/i,
    meal: /^(?!.*\baku\b)(.*(udah|sudah|dah) (makan|sarapan)( siang| malam)?( belum)?\s*\?*$|.*\bmakan apa( tadi| hari ini| barusan| ya)?\s*\?*$)/i,
    musing: /(mikirin|memikirkan|pikirkan|mikir) apa/i,
    fondness:
      /^(kangen|rindu)( nggak| gak| ga| tidak)?\s*\?|\b(kangen|sayang|suka|cinta|rindu|mikirin|peduli)( banget)?( sama| dengan| ke)? (aku|padaku)( nggak| gak| ga| tidak| juga| kan)?\s*\?+$/i,
    grudge:
      /^marah( ya| nggak| gak)?\s*\?|^(?!.*\baku\b(?!\?)).*kamu (masih |lagi )?(marah|ngambek|kesal)( sama aku| padaku)?( ya| nggak| gak)?\s*\?|^(apa )?aku (terlalu |ini )?(meng)?ganggu( kamu|mu)?( ya| nggak| gak)?\s*\?/i,
    proposal:
      /jadi (pacar|istri|suami)ku|nikah(i)? (sama |dengan )?(aku|yuk)|menikah(lah)? denganku|pacaran (yuk|sama aku)/i,
    partner:
      /^(?!.*\baku\b).*(punya|ada) (pacar|istri|suami|pasangan)( belum| nggak| gak)?\s*\?+$|kamu (jomblo|single|sudah menikah|udah nikah)/i,
    song: /\b(nyanyi(kan|in)?|menyanyi)( lagu)?( dong| buat| untuk| lah|$)|bisa (nyanyi|menyanyi)/i,
    favourite:
      /\b(favorit|kesukaan)(mu| kamu)\b|^(?!.*\baku\b).*(paling (kamu )?suka|kamu (paling )?suka .{0,15}\bapa\b|\bapa yang kamu suka)/i,
    experience:
      /^(?!.*\baku\b).*\bkamu punya (?!waktu|saran|ide|rencana)\w+.*\?+$|^(?!.*\baku\b).*\bpernah (ke|nonton|baca|dengar|denger|coba|makan|lihat|main|minum)\b.*\?+$|^kamu (tahu|tau|kenal) (?!aku|apa).{2,}\?+$|^(kamu )?(udah|sudah) (nonton|baca|dengar|coba|lihat)\b.*\?+$/i,
    selfDoubt:
      /\b(ini |itu )?(salahku|aku (yang )?salah)( ya| kah)?\s*\?|\b(aku|saya) (ini |itu |memang |terlalu |orang (yang )?)*(jelek|gendut|bodoh|malas|aneh|egois|buruk|payah|merepotkan|berlebihan|membosankan)( ya| banget| kah| nggak| gak)*\s*\?/i,
    bedtime:
      /selamat tidur|met (bobo|tidur)|(mau|pergi|sudah) tidur|tidur dulu|mimpi indah|besok (harus )?bangun pagi|😴/i,
    leaving:
      /^(aku |saya )?(mandi|makan|belanja|masak|kerja|pergi) dulu( ya)?[.! ]*$|sampai (jumpa|nanti|besok)|dadah|^(dah|udah dulu)\b|bye|(aku|saya) pergi dulu|(harus|mau) pergi( dulu)?[.!]*$|nanti (lagi|ngobrol)/i,
    greeting:
      /^(aku )?(udah |sudah )?(balik|kembali|pulang)( nih| lagi)?[.! ]*$|^(hai|halo|hei|hi|hello|assalam\S*|selamat (pagi|siang|sore|malam)|(pagi|malam)(?! (banget|sekali)))\b[^?]{0,14}$/i,
    wellBeing:
      /apa kabar|(lagi|sedang) (apa|ngapain)|gimana (harimu|kabar)|bagaimana (harimu|kabar)/i,
    identity:
      /(kamu|kau) (itu |ini )?(manusia|orang|robot|bot|ai|mesin|program|asli|nyata|beneran)/i,
    openEnd:
      /(bahas|ngobrol|cerita) yang lain|ganti topik|(ngobrol|bahas|bicara) apa( ya)?|(tidak|nggak|gak) tahu mau (ngobrol|bilang) apa|tanya aku/i,
    joke: /lelucon|cerita lucu|bikin aku (ketawa|tertawa)|ngelawak|yang lucu/i,
    story:
      /(ceritakan|dongeng|bacakan) (aku )?(sebuah )?(cerita|dongeng|puisi)|dongeng|(buat|bikin)(kan|in)? (aku )?(sebuah )?puisi/i,
    clock:
      /^(?!.*\b(kamu|aku|kita)\b).*(jam|pukul) berapa|hari ini (hari apa|tanggal berapa)|hari apa (ini|sekarang)/i,
    confiding: /(boleh|bisa) (aku |saya )?(tanya|cerita|curhat)|mau (cerita|curhat)|dengarkan aku/i,
    company:
      /^(kamu (masih )?(di sana|ada)|halo+|hai)\s*\?|kede?nge?ran|ada (orang|yang (di sini|bangun|online))|suaraku|temani aku|jangan (pergi|tinggalkan|tutup|ditutup)|tetap di sini|di sisiku/i,
    meeting:
      /(bisa|mau) (datang|ke sini|ketemu|bertemu)|ketemuan|ayo (ketemu|bertemu)|main ke rumah(ku)?/i,
    photo: /(kamu|wajahmu) (seperti apa|kayak apa)|(kirim|lihat) (foto|selfie)(mu)?/i,
    insult:
      /(kamu|kau|lo|lu) (itu |ini |memang )?(bodoh|tolol|goblok|membosankan|menyebalkan|jelek|payah|bego)|diam(lah)?!|^(bodoh|tolol|goblok|anjing|brengsek)[.! ]*$|benci (kamu|padamu)/i,
    apology: /maaf|salahku|ampuni|\baku (yang |memang )?salah\b(?! (paham|satu))/i,
    grief:
      /meninggal|pemakaman|wafat|berpulang|\b(dia|kucing\w*|anjing\w*) (sudah |udah |baru )?mati\b/i,
    heartbreak:
      /putus (cinta|dengan|sama)|diputus\w*|(baru|sudah) putus|mantan|cerai|selingkuh|ditolak|💔/i,
    sadness:
      /hibur aku|(tidak|nggak|gak|ga) ada yang (ngerti|mengerti|peduli|sayang|paham)|meninggal|pemakaman|(?<!(lagu|film|cerita|musik) )sedih|menangis|nangis|kesepian|sendirian|sakit hati|kecewa|terpuruk|hampa|tidak ada artinya|hancur|gagal|putus asa|(tidak|nggak|gak) (bahagia|baik-baik)|menyesal|merasa bersalah|berat (sekali|banget)|kangen (rumah|ibu|mama|ayah|dia|teman)|hari (yang )?buruk|[😢😭😞😔🥺]/iu,
    concern:
      /(kucing|anjing|ibu|mama|ayah|papa|adik|nenek|kakek|anak)ku (\w+ )?(sakit|muntah|demam)|(?<!(kerja|perawat|dokter|suster).{0,20})(di|ke|masuk) rumah sakit|operasi|kanker|tumor|diagnosis|(ke|kata) dokter|hasil (tes|periksa)|(tidak|nggak|gak|ga) (mau|bisa|nafsu) makan/i,
    sigh: /^(huf+t?|aduh+|hadeh+|ck+|argh+)[.!]*$|telat lagi|macet|(menit|jam) (nunggu|menunggu)|ketinggalan (kereta|bus|pesawat)/i,
    worry: /cemas|khawatir|takut|panik|gelisah|mimpi buruk/i,
    pressure:
      /gugup|deg-?degan|stres+|tertekan|kewalahan|(?:ujian|wawancara|presentasi|tenggat|deadline)(?!.{0,20}(lulus|selesai))/i,
    anger:
      /\b((di)?marah\w*|kesal|sebal|benci (dia|aku|semua|keadaan|kerja|bos)\w*|(tidak|nggak|gak) adil|jengkel|bertengkar|berantem|dibentak|diteriaki|diabaikan|dibohongi|dihina|(tidak|nggak|gak) (mau )?(mendengar\w*|peduli|mengerti))\b|[😡🤬😤]/iu,
    illness: /\b((?<!rumah )sakit|demam|pusing|flu|batuk|mual|pilek|meriang)\b|[🤒🤧]/iu,
    tiredness:
      /capek|sibuk (banget|sekali)|lelah|ngantuk|lembur|(tidak|nggak|gak|ga) bisa tidur|kurang tidur|🥱/i,
    birthday:
      /(hari ini|besok|kemarin) (hari )?(aku )?ulang tahun|ulang tahunku (hari ini|besok|kemarin)/i,
    holiday: /selamat (natal|tahun baru|idul fitri|lebaran|hari raya|valentine)/i,
    thanks: /terima ?kasih|makasih|thanks|trims|🙏/i,
    affection:
      /(cinta|sayang|kangen|rindu|suka) (banget )?(sama kamu|padamu|kamu|denganmu)|peluk|cium|[❤😍🥰😘💕]/iu,
    compliment:
      /(kamu|kau) (itu |memang |sangat |orangnya )*(baik|manis|lucu|hebat|keren|pintar|cantik|ganteng|perhatian|menyenangkan|seru)|^((wah|wow|ih)[,! ]*)?(keren|hebat|mantap|lucu|gemes)/i,
    recommendation:
      /rekomendasi\w*|saran(kan)? (film|lagu|buku|makanan)|(nonton|baca|dengar|makan) apa ya/i,
    bigStep:
      /(aku |baru )?(resign|mengundurkan diri|berhenti kerja)|hamil|tunangan|mau menikah|pindah ke luar negeri/i,
    joy: /sen[ae]ng|bahagia|lulus|akhirnya|berhasil|diterima(?!.*\?)|rayain|rayakan|naik (jabatan|gaji)|menang|gembira|bangga|asyik|hore|[🎉🥳🎊]/iu,
    relief: /bercanda|(sudah|merasa|jadi) (lebih |agak )?(baik(an)?|tenang|lega|mendingan)/i,
    boredom: /(ayo|yuk) main|main yuk|\b(bosan|gabut|tidak ada kerjaan)\b/i,
    together: /\b(yuk|yok|ayo)\b|^ke ?mana( ya.*)?\s*\?*$|\bkita .{1,25}\?+$|\bmau ikut\b/i,
    plea: /^(tolong )?(ajar|ajak|bantu|beli|buat|bikin|temen|anter|bangun|tunjuk|jemput)(i|in|kan|kanlah)? (aku|saya)\b[^?]*$|^(jangan lupa( ya)?[.! ]*$|janji|buktikan|lepaskan|tunggu|hati-hati|jangan (bohong|bilang|begitu|cemburu|marah|khawatir))\b[^?]*$/i,
    laughter: /\b(ha(ha)+|he(he)+|wk(wk)+|lol|ngakak)|[😂🤣😆😹]/iu,
    advice:
      /(aku|saya) harus (apa|bagaimana|gimana)|harus(kah|nya)? (aku|saya)|sebaiknya|menurut(mu| kamu)|minta (saran|tolong)|ada saran|tolong (bantu|aku)|bantu aku|(gimana|bagaimana) cara/i,
    shrug:
      /^(entah(lah)?|(aku )?(tidak|nggak|gak|ga) (tahu|tau)|terserah|kurang tahu)( sih| deh| ya)?[.!]*$/i,
    agreement:
      /^(wow+|wah+|oh+|ya+|iya+|yup|oke?|ok|baik(lah)?|benar|betul|tidak|nggak|gak|enggak|mungkin|biasa (saja|aja)|lumayan|begitulah|sip|siap|iya sih|bener( juga)?|betul juga|ide bagus|masuk akal|paham|nanti kucoba)[.! ]*$/i,
    pets: /kucing|anjing|hewan peliharaan|kelinci|hamster|burung/i,
    romance:
      /pacar|suami|istri|kencan|gebetan|naksir|suka sama (?!kamu)|menikah|jatuh cinta|tunangan/i,
    family:
      /\b(ibu|mama|ayah|papa|bapak|orang ?tua|keluarga|kakak|adik|nenek|kakek|anakku|om|tante)\w*/i,
    friends: /teman|sahabat|tetangga|teman sekamar/i,
    work: /kerja|kantor|bos|atasan|rekan|rapat|klien|pelanggan/i,
    study: /sekolah|kuliah|kampus|tugas|guru|dosen|belajar|skripsi|pelajaran|kelas/i,
    food: /lap[ae]r|makan|kopi|kue|masak|sarapan|nasi|mi |bakso|enak/i,
    music: /musik|lagu|konser|gitar|piano|band|nyanyi/i,
    films: /film|nonton|serial|drakor|anime|komik|novel|buku|baca|game|gim/i,
    travel: /liburan|jalan-jalan|pesawat|pantai|gunung|wisata|hotel|naik kereta|luar negeri/i,
    home: /pindah(an)?|rumah baru|apartemen|kamar|kos|kontrakan|perabot/i,
    weather: /cuaca|hujan|panas (sekali|banget)|dingin (sekali|banget)|banjir|mendung|cerah/i,
    sport:
      /olahraga|gym|lari|yoga|renang|berenang|sepak bola|futsal|badminton|bulu tangkis|bersepeda/i,
    money: /uang|duit|sewa|gaji|mahal|utang|tagihan|tabungan/i,
    upcoming:
      /\b(besok|lusa|nanti malam|akhir pekan|(minggu|bulan|tahun) depan)\b|\b(aku|kami|kita) (mau|akan|berencana|ingin|pengen) \w+/i,
  },
  negatedFeelings:
    /\b(pengen|ingin|mau) (punya|pelihara) (kucing|anjing|hewan)\b|\b(tidak|nggak|gak|ga|bukan) (terlalu |begitu )?(sedih|marah|takut|capek|lelah|khawatir|sakit|gugup|kesepian)\b/gi,
  isQuestion:
    /\?\s*$|^kok\b|^cerita(kan|in) .*(tentang|rahasia)|^(apa(kah)?|siapa|di ?mana|kapan|kenapa|mengapa|bagaimana|gimana|berapa)\b|\b(apa|siapa|di ?mana|kapan|berapa)( ya| sih)?$/i,
  addressesRole: /\b(kamu|kau|anda|\w{3,}mu)\b|^(punya|suka|bisa|mau|pernah|udah|sudah) /i,
  mentionsUser: /\b(aku|saya|gue|gua|\w{2,}ku)\b/i,
  asksToCall: /boleh (aku )?(telepon|telpon|nelpon)/i,
  asksToRecall:
    /\b(ingat|lupa)\b|(ngomongin|bahas|bicarakan|ngobrolin|cerita) apa|sampai mana|(aku|saya) (sudah |pernah |tadi |kemarin )*(bilang|cerita|ngomong) (apa|soal|tentang|kalau)|apa yang (aku|saya|kita) (bilang|cerita|bicara)\w*|(siapa|apa) nama \w+ku|siapa namaku|nama \w+ku (apa|siapa)/i,
  asksName: /nama(ku| saya| aku)\b|siapa (aku|saya)\b/i,
  tellsName:
    /^(?:(?:hai|halo|hei|hi),? )?(?:(?:kamu )?(?:boleh )?panggil (?:aku|saya)|nama(?:ku| saya| aku)(?: adalah)?) (?!nanti|lagi|siapa|apa)(\p{L}[\p{L}'-]{0,20})(?: aja| saja| ya)?[.! ]*$/iu,
  asksWhetherRoleLikes: /\b(kamu|kau) (juga )?(suka|mau|ingin)\b/i,
  isOpenQuestion: /\b(apa|siapa|mana|kapan|kenapa|mengapa|bagaimana|gimana|berapa|ngapain)\b/i,
  themes: {
    self: /rahasia|tentang(mu| kamu| dirimu)|siapa kamu|^kamu (itu )?siapa|perkenalkan/i,
    work: /pekerjaan|kerjaan(mu)?|kerja(nya|mu) apa|kerja (apa|di ?mana)|profesi/i,
    home: /tinggal di ?mana|rumahmu|di ?mana (kamu )?tinggal/i,
    origin: /asal|dari mana|masa kecil|waktu kecil|besar di/i,
    pets: /peliharaan|kucing|anjing|hewan/i,
    family: /keluarga|saudara|kakak|adik|orang ?tua/i,
    food: /masak|makanan (favorit|kesukaan)|suka makan/i,
    music: /musik|lagu|alat musik/i,
    hobbies: /hobi|waktu luang|akhir pekan/i,
  },
  worthRemembering:
    /\b(ulang tahunku|namaku|nama saya|pekerjaanku|(aku|saya) (\w+ )?(suka|benci|takut|alergi|tinggal|kerja|bekerja|kuliah|punya|pindah|dari|orang|seorang)|(kucing|anjing|ibu|mama|ayah|papa|pacar|suami|istri|kakak|adik|anak|kakek|nenek)ku)\b/i,
  tellsJob:
    /\b(aku|saya) (ini |seorang )?(perawat|guru|dokter|suster|mahasiswa|karyawan|pegawai|bekerja|kerja|jualan|sopir|koki)\b/i,
  namesPreviousSubject: /^nama(nya)? /i,
  stopWords:
    /^(di|ke|baru|setelah|mungkin|kami|kita|dia|mereka|seorang|sebuah|aku|saya|kamu|kau|yang|dan|dengan|untuk|dari|tidak|nggak|sudah|belum|akan|bisa|harus|apa|siapa|mana|kapan|kenapa|bagaimana|gimana|berapa|nama|namanya|ingat|lupa|bilang|cerita|kemarin|hari|ini|itu|ada|juga|saja|lagi|sekali|banget|sangat|tadi|pernah|kalau|tapi|karena|suka|punya|tahu|pada|soal|tentang)$/i,
  fillers:
    /^((iya+|ya+|(tidak|nggak)(?=[,.!…])|hmm+|oke?|oh+|jadi|dan|tapi|soalnya|karena|sebenarnya|haha\w*|wkwk\w*|eh+|nah)[\s,.!…]+)+/i,
};

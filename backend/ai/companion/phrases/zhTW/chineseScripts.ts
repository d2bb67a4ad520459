/** Pairs of characters: Simplified Chinese, then Traditional Chinese. */
const CHARACTER_PAIRS = `
烟煙爱愛摆擺败敗颁頒办辦帮幫绑綁饱飽报報辈輩备備惫憊笔筆币幣闭閉边邊编編变變标標别別宾賓饼餅并並拨撥补補财財参參惨慘仓倉厕廁册冊测測层層产產颤顫场場长長偿償畅暢车車尘塵撑撐称稱诚誠迟遲
虫蟲宠寵厨廚雏雛础礎储儲处處传傳创創辞辭词詞聪聰葱蔥从從错錯达達带帶贷貸担擔单單胆膽诞誕弹彈当當党黨档檔岛島导導灯燈递遞点點电電调調顶頂订訂丢丟东東动動栋棟冻凍斗鬥读讀赌賭断斷缎緞
兑兌队隊对對顿頓鹅鵝额額恶惡饿餓儿兒尔爾发發烦煩范範饭飯飞飛废廢费費风風疯瘋缝縫凤鳳肤膚复復负負该該盖蓋干幹赶趕刚剛钢鋼鸽鴿个個给給购購够夠顾顧挂掛关關观觀馆館惯慣贯貫广廣规規归歸
龟龜闺閨柜櫃贵貴滚滾锅鍋国國过過号號红紅后後护護户戶画畫话話怀懷坏壞欢歡环環还還缓緩换換黄黃挥揮会會汇匯获獲货貨祸禍击擊机機迹跡鸡雞绩績辑輯级級几幾计計记記际際继繼纪紀夹夾颊頰价價
驾駕监監坚堅间間检檢简簡减減荐薦见見键鍵舰艦将將奖獎讲講酱醬浇澆脚腳饺餃较較节節杰傑洁潔结結紧緊仅僅进進尽盡劲勁惊驚经經静靜镜鏡旧舊举舉剧劇觉覺决決诀訣绝絕开開颗顆课課夸誇块塊况況
馈饋溃潰扩擴来來蓝藍栏欄篮籃览覽懒懶缆纜烂爛劳勞乐樂类類离離里裡礼禮厉厲励勵历歷联聯连連帘簾脸臉恋戀练練两兩谅諒疗療临臨邻鄰龄齡铃鈴灵靈领領龙龍咙嚨笼籠楼樓炉爐录錄虑慮绿綠乱亂轮輪
论論罗羅络絡妈媽码碼蚂螞马馬骂罵吗嗎买買麦麥卖賣满滿猫貓么麼没沒门門闷悶们們梦夢灭滅难難脑腦恼惱闹鬧内內拟擬腻膩鸟鳥柠檸宁寧钮鈕欧歐鸥鷗盘盤骗騙频頻苹蘋评評泼潑谱譜齐齊骑騎气氣弃棄
牵牽签簽钱錢浅淺墙牆强強抢搶桥橋亲親轻輕请請庆慶权權却卻确確让讓绕繞热熱认認荣榮软軟赛賽伞傘丧喪杀殺筛篩晒曬删刪伤傷烧燒绍紹舍捨设設审審肾腎声聲绳繩胜勝师師狮獅湿濕诗詩时時实實识識
驶駛势勢适適释釋饰飾视視试試兽獸输輸书書属屬术術树樹数數帅帥双雙谁誰顺順说說诉訴肃肅随隨岁歲孙孫损損锁鎖态態谈談叹嘆汤湯烫燙讨討题題体體屉屜条條贴貼铁鐵厅廳听聽铜銅统統头頭图圖团團
脱脫袜襪网網违違围圍为為维維喂餵温溫闻聞稳穩问問蜗蝸窝窩呜嗚无無雾霧务務误誤习習戏戲细細虾蝦吓嚇衔銜闲閒显顯险險现現线線厢廂详詳响響项項销銷晓曉蝎蠍协協写寫谢謝兴興虚虛许許绪緒续續
悬懸选選学學询詢寻尋训訓讯訊压壓哑啞讶訝盐鹽严嚴颜顏厌厭验驗阳陽痒癢养養样樣药藥爷爺页頁业業叶葉医醫遗遺蚁蟻忆憶义義议議译譯异異阴陰饮飲隐隱樱櫻婴嬰鹰鷹应應萤螢营營蝇蠅赢贏拥擁优優
忧憂邮郵犹猶于於鱼魚与與语語狱獄预預园園员員圆圓远遠愿願约約钥鑰阅閱云雲运運杂雜灾災载載暂暫脏髒择擇则則赠贈债債盏盞战戰张張帐帳账賬这這针針侦偵诊診镇鎮征徵争爭证證织織职職纸紙质質
钟鐘终終种種肿腫众眾猪豬专專转轉装裝状狀着著资資总總组組钻鑽
`;

/**
 * Pairs whose simplified character corresponds to several traditional characters. Only used to
 * convert from Traditional to Simplified Chinese.
 */
const AMBIGUOUS_CHARACTER_PAIRS =
  '干乾系係啰囉姐姊弯彎台檯准準烛燭酸痠秘祕谷穀借藉藓蘚蜡蠟托託咨諮赞讚责責钩鉤表錶鉴鑑板闆只隻发髮松鬆胡鬍咸鹹面麵';

const readPairs = (pairs: string): [simplified: string, traditional: string][] =>
  [...pairs.matchAll(/(\S)(\S)/g)].map(([, simplified = '', traditional = '']) => [
    simplified,
    traditional,
  ]);

const simplifiedToTraditional = new Map(readPairs(CHARACTER_PAIRS));
const traditionalToSimplified = new Map(
  readPairs(CHARACTER_PAIRS + AMBIGUOUS_CHARACTER_PAIRS).map(([simplified, traditional]) => [
    traditional,
    simplified,
  ]),
);

/** Converts the user's text to Traditional Chinese, the script of all patterns and lines. */
export const toTraditional = (text: string): string =>
  text.replace(/[一-鿿]/g, (character) => simplifiedToTraditional.get(character) ?? character);

/** Converts a role's text to Simplified Chinese. */
export const toSimplified = (text: string): string =>
  text.replace(/[一-鿿]/g, (character) => traditionalToSimplified.get(character) ?? character);

/** Turkish words for the emoji that people look for most. The first word of each is the most usual one. */
const TABLE = `
😀 gülümseme sırıtma mutlu gülen yüz
😃 mutlu gülümseme sevinç gülen yüz
😄 neşeli gülen gözler mutlu gülme
😁 sırıtma diş gülen mutlu
😆 kahkaha gülmek komik gözü kapalı
😅 ter terli gülme rahatlama utangaç
🤣 yerlere yatmak gülme kahkaha komik kopmak
😂 gözyaşı gülme kahkaha komik ağlayarak gülme
🙂 tebessüm hafif gülümseme iyi
🙃 baş aşağı ters ironi gülümseme
😉 göz kırpma şaka flört
😊 utangaç gülümseme memnun yanak mutlu
😇 melek masum hale iyi
🥰 sevgi kalpli aşık sevilmek kalpler
😍 aşık kalp gözlü bayılmak sevgi hayran
🤩 hayran yıldız gözlü heyecan muhteşem
😘 öpücük kalp sevgi öpmek
😗 öpme öpücük dudak
😚 öpücük utangaç gözü kapalı
😙 öpücük gülen gözler
😋 lezzetli nefis yemek dil yalanmak
😛 dil çıkarma şaka yaramaz
😜 şakacı dil göz kırpma çılgın
🤪 çılgın deli şaşkın dil
😝 dil gözü kapalı şaka iğrenç
🤑 para zengin dolar hırs
🤗 sarılma kucak sarılmak sıcak
🤭 kıkırdama ağız kapatma eyvah gizli
🤫 sus sessiz sır şişt
🤔 düşünme acaba hmm şüphe
🤐 fermuar ağzı kapalı sır sus
🤨 şüphe kaş kaldırma emin misin
😐 nötr tepkisiz düz ifadesiz
😑 ifadesiz bıkkın boş
😶 ağızsız sessiz suskun
😏 sinsi sırıtış kendinden emin ima
😒 memnuniyetsiz bıkkın sıkılmış
🙄 göz devirme bıkkın of
😬 gergin diş eyvah utanç
🤥 yalan yalancı pinokyo burun
😌 rahat huzur sakin ferah
😔 dalgın üzgün düşünceli hüzün
😪 uykulu yorgun uyku
🤤 salya ağzı sulanmak iştah
😴 uyku uyuyan uyumak horlama
😷 maske hasta doktor grip
🤒 hasta ateşli termometre hastalık
🤕 yaralı bandaj baş ağrısı kaza
🤢 mide bulantısı iğrenç yeşil hasta
🤮 kusma iğrenç mide hasta
🤧 hapşırma grip mendil nezle
🥵 sıcak terlemek yaz bunalmak
🥶 soğuk donmak üşümek kış
🥴 sersem sarhoş başı dönmek
😵 baygın baş dönmesi şok
🤯 beyin patlaması şok inanılmaz akıl almaz
🤠 kovboy şapka western
🥳 parti kutlama doğum günü eğlence
😎 havalı gözlük güneş gözlüğü cool
🤓 inek çalışkan gözlük zeki
🧐 monokl inceleme merak dedektif
😕 kafası karışık şaşkın emin değil
😟 endişeli kaygı üzgün
🙁 üzgün mutsuz asık surat
😮 şaşkın ağzı açık vay hayret
😯 sessiz şaşkın hayret
😲 hayret şok şaşırmak inanılmaz
😳 kızarmış utanç utanmak mahcup
🥺 yalvaran lütfen yavru köpek gözler masum
😦 kaygılı ağzı açık şaşkın
😧 acı endişe şaşkın
😨 korkmuş korku ürkek
😰 soğuk ter endişe kaygı stres
😥 üzgün rahatlama ter hayal kırıklığı
😢 ağlama üzgün gözyaşı ağlamak
😭 hüngür ağlamak gözyaşı hıçkırık çok üzgün
😱 çığlık korku dehşet şok
😖 perişan bunalmış sıkıntı
😣 zorlanma sabır sıkıntı
😞 hayal kırıklığı üzgün mutsuz
😓 ter yorgun zor soğuk ter
😩 bitkin yorgun bıkkın of
😫 yorgun tükenmiş bitkin
🥱 esneme uykulu sıkıcı sıkılmak
😤 hırslı burnundan solumak sinirli zafer
😡 kızgın öfkeli sinirli kırmızı
😠 sinirli kızgın öfke
🤬 küfür sinirli öfke sansür
😈 şeytan gülümseyen yaramaz muzip
👿 öfkeli şeytan kızgın iblis
💀 kurukafa ölüm öldüm
☠ korsan kurukafa kemik tehlike zehir
💩 kaka bok pislik komik
🤡 palyaço sirk komik
👹 canavar dev japon öcü
👻 hayalet cadılar bayramı korku
👽 uzaylı ufo dünya dışı
🤖 robot yapay zeka bot makine
😺 gülen kedi kedicik mutlu
😸 sırıtan kedi gülen gözler
😹 gülmekten ağlayan kedi komik kahkaha
😻 aşık kedi kalp gözlü
🙈 görmedim maymun utanç üç maymun
🙉 duymadım maymun üç maymun
🙊 söylemedim maymun üç maymun sır
👋 selam el sallama merhaba güle güle hoşça kal
🤚 el elin tersi dur
✋ dur el kaldırma beşlik
🖐 beş parmak el dur
🖖 vulkan selamı uzun yaşa uzay
👌 tamam ok mükemmel güzel
🤌 italyan parmak ne diyorsun nefis
🤏 azıcık küçük biraz minik
✌ zafer barış iki
🤞 şans parmak çaprazlama umarım dilek
🤟 seni seviyorum işaret dili sevgi
🤘 rock metal boynuz konser
🤙 ara beni telefon şaka
👈 sol işaret parmak
👉 sağ işaret parmak
👆 yukarı işaret üst parmak
👇 aşağı işaret alt parmak
☝ bir dikkat yukarı parmak
👍 beğen onay evet iyi başparmak
👎 beğenmedim hayır kötü başparmak aşağı
✊ yumruk güç dayanışma
👊 yumruk vurmak çak
🤛 sola yumruk çak tokuşturma
🤜 sağa yumruk çak tokuşturma
👏 alkış tebrik bravo
🙌 yaşasın eller yukarı kutlama şükür
👐 açık eller kucak
🤲 dua avuç el açma amin
🤝 tokalaşma anlaşma el sıkışma ortak
🙏 lütfen dua teşekkür rica namaste
✍ yazma yazı kalem imza
💅 oje tırnak manikür bakım
💪 güçlü kas pazı spor kuvvet
🧠 beyin akıl zeka zihin
👀 gözler bakmak görmek merak
👁 göz bakış görmek
👅 dil tat yalamak
👄 dudak ağız öpücük
👶 bebek çocuk yenidoğan
🧒 çocuk küçük genç
👦 oğlan erkek çocuk genç
👧 kız çocuk genç
🧑 kişi insan yetişkin
👨 adam erkek bay
👩 kadın bayan hanım
🧓 yaşlı ihtiyar büyük
👴 dede büyükbaba yaşlı adam
👵 nine büyükanne anneanne babaanne yaşlı kadın
🙋 el kaldırma ben soru parmak
🤷 omuz silkme bilmiyorum ne bileyim
🤦 yüz kapatma olamaz utanç off
🙇 saygı eğilme özür teşekkür
💁 bilgi danışma yardım
🙆 tamam kollar yukarı olur
🙅 hayır olmaz yasak dur
👑 taç kral kraliçe
🎩 silindir şapka sihirbaz centilmen
🕺 dans eden adam disko parti
💃 dans eden kadın salsa flamenko parti
👯 ikizler dans arkadaş parti
🧑‍💻 yazılımcı kod bilgisayar programcı geliştirici
❤ kalp aşk sevgi kırmızı
🧡 turuncu kalp sevgi
💛 sarı kalp sevgi dostluk
💚 yeşil kalp sevgi
💙 mavi kalp sevgi
💜 mor kalp sevgi
🖤 siyah kalp kara
🤍 beyaz kalp temiz
🤎 kahverengi kalp sevgi
💔 kırık kalp ayrılık üzgün
❣ ünlem kalp sevgi
💕 iki kalp aşk sevgi
💞 dönen kalpler aşk
💓 atan kalp çarpıntı aşk
💗 büyüyen kalp heyecan aşk
💖 ışıltılı kalp aşk parlak
💘 aşk oku kalp ok
💝 hediye kalp kurdele sevgililer günü
💯 yüz tam puan mükemmel kesinlikle
💢 öfke sinir damar
💥 patlama çarpışma bom
💫 baş dönmesi yıldız sersem
💦 su damla ter sıçrama
💨 rüzgar hızlı koşmak toz
💬 konuşma balonu mesaj sohbet yorum
💭 düşünce balonu hayal
💤 uyku horlama zzz
✨ ışıltı parıltı yıldız sihir yeni
⭐ yıldız favori sarı
🌟 parlayan yıldız parlak başarı
⚡ şimşek yıldırım elektrik hızlı enerji
🔥 ateş alev harika yangın
✅ onay tamam tik yapıldı doğru
☑ işaretli kutu tik onay
✔ tik onay doğru
❌ çarpı hayır yanlış iptal
❎ çarpı işareti yeşil iptal
➕ artı ekle toplama
➖ eksi çıkar çıkarma
❓ soru işareti ne
❗ ünlem dikkat önemli
‼ çift ünlem çok önemli
⁉ ünlem soru şaşkınlık
⚠ uyarı dikkat tehlike
🚫 yasak giremez hayır
⛔ girilmez dur yasak trafik
🆗 tamam ok olur
🆕 yeni haber
🆒 havalı cool güzel
🔴 kırmızı daire yuvarlak canlı
🟢 yeşil daire yuvarlak çevrimiçi
🔵 mavi daire yuvarlak
🟡 sarı daire yuvarlak
🔔 zil bildirim çan
🔕 sessiz zil kapalı bildirim yok
🎵 müzik nota şarkı
🎶 notalar müzik şarkı melodi
♻ geri dönüşüm çevre yenile
🔞 on sekiz yetişkin yasak yaş sınırı
🐶 köpek yavru hav
🐱 kedi miyav pisi
🐭 fare sıçan
🐹 hamster kemirgen
🐰 tavşan paskalya
🦊 tilki kurnaz
🐻 ayı boz ayı
🐼 panda ayı
🐨 koala ayı
🐯 kaplan kedi
🦁 aslan kral
🐮 inek süt öküz
🐷 domuz
🐸 kurbağa vırak
🐵 maymun şebek
🐔 tavuk horoz
🐧 penguen kutup
🐦 kuş serçe
🦆 ördek vak
🦅 kartal yırtıcı kuş
🦉 baykuş gece bilge
🐺 kurt uluma
🐴 at beygir
🦄 tek boynuzlu at unicorn efsane
🐝 arı bal vızıltı
🦋 kelebek böcek güzel
🐌 salyangoz yavaş sümüklü böcek
🐢 kaplumbağa yavaş
🐍 yılan tıslama
🐙 ahtapot deniz
🐬 yunus deniz
🐳 balina su fışkırtan deniz
🐟 balık deniz
🦈 köpek balığı deniz tehlike
🌸 kiraz çiçeği bahar pembe
🌹 gül çiçek aşk kırmızı
🌻 ayçiçeği günebakan sarı çiçek
🌷 lale çiçek bahar istanbul
🌱 filiz fidan bitki büyüme
🌲 çam ağaç orman
🌳 ağaç yaprak orman doğa
🌴 palmiye tropik tatil
🍀 yonca şans dört yapraklı
🍁 akçaağaç yaprak sonbahar
🍂 sonbahar düşen yaprak güz
🌍 dünya yerküre küre avrupa afrika
🌙 ay hilal gece ramazan
🌞 güneş yüzlü güneş günaydın
☀ güneş güneşli sıcak hava yaz
⛅ parçalı bulutlu güneş hava
☁ bulut bulutlu hava
🌧 yağmur yağmurlu bulut
⛈ fırtına gök gürültüsü sağanak
❄ kar tanesi kış soğuk
☃ kardan adam kar kış
🌈 gökkuşağı renkli
☔ şemsiye yağmur
🌊 dalga deniz okyanus sörf
🍎 elma kırmızı meyve
🍊 mandalina portakal meyve
🍋 limon ekşi meyve
🍌 muz meyve
🍉 karpuz yaz meyve
🍇 üzüm bağ meyve
🍓 çilek meyve
🍒 kiraz vişne meyve
🍑 şeftali meyve popo
🍍 ananas tropik meyve
🥑 avokado
🍅 domates sebze
🌶 biber acı
🌽 mısır koçan
🥕 havuç sebze
🍞 ekmek tost somun
🥐 kruvasan kahvaltı ay çöreği
🧀 peynir kaşar
🥚 yumurta
🍳 sahanda yumurta kahvaltı tava menemen
🥓 pastırma domuz kahvaltı
🍔 hamburger burger köfte
🍟 patates kızartması cips
🍕 pizza dilim
🌭 sosisli sandviç hot dog
🥙 döner dürüm pide kebap lavaş
🌮 tako taco meksika
🍝 makarna spagetti
🍜 erişte noodle çorba ramen
🍣 suşi balık japon
🍩 donut çörek tatlı
🍪 kurabiye çerez bisküvi
🎂 doğum günü pasta mum kutlama
🍰 pasta dilim tatlı kek
🍫 çikolata tatlı
🍿 patlamış mısır sinema film
🍦 dondurma külah yaz
☕ kahve çay sıcak içecek türk kahvesi
🍵 çay yeşil çay demlik
🧋 inci çay bubble tea soğuk
🥤 bardak kola içecek pipet
🍺 bira içki bardak
🍻 biralar şerefe kadeh
🍷 şarap kadeh içki
🥂 şerefe kadeh kutlama şampanya
⚽ futbol top maç gol
🏀 basketbol top pota
🏈 amerikan futbolu top
⚾ beyzbol top
🎾 tenis top raket
🏐 voleybol top file
🎱 bilardo sekiz top
🏓 masa tenisi pinpon raket
🥊 boks eldiven dövüş
🏆 kupa şampiyon ödül birinci
🥇 altın madalya birinci
🥈 gümüş madalya ikinci
🥉 bronz madalya üçüncü
🏅 madalya spor ödül
🎮 oyun kolu oyun konsol
🕹 joystick atari oyun kolu
🎲 zar oyun şans tavla
♟ satranç piyon strateji
🎯 hedef dart tam isabet
🎳 bowling lobut
🎨 sanat palet resim boya
🎬 klaket film sinema çekim
🎤 mikrofon şarkı karaoke
🎧 kulaklık müzik dinlemek
🎸 gitar müzik rock
🎹 piyano klavye müzik
🥁 davul bateri ritim
🎉 kutlama parti konfeti tebrik
🎊 konfeti kutlama parti
🎈 balon doğum günü parti
🎁 hediye armağan sürpriz paket
🎄 yılbaşı ağacı noel çam
🎃 balkabağı cadılar bayramı
🚗 araba otomobil araç
🚕 taksi araba sarı
🚌 otobüs toplu taşıma
🚲 bisiklet pedal
🏍 motosiklet motor
✈ uçak uçuş seyahat
🚀 roket uzay fırlatma hızlı
🛸 ufo uçan daire uzaylı
🚢 gemi deniz vapur
🏠 ev yuva konut
🏢 ofis iş yeri bina plaza
🏖 plaj kumsal tatil deniz
🏔 dağ karlı zirve
🗺 harita dünya gezi
🌃 gece şehir yıldızlı
🗽 özgürlük heykeli new york amerika
💻 dizüstü bilgisayar laptop kod
🖥 masaüstü bilgisayar ekran monitör
⌨ klavye yazmak tuş
🖱 fare mouse tıklama
📱 telefon cep akıllı telefon mobil
☎ telefon ahize ev telefonu
📷 kamera fotoğraf makine
📸 flaş fotoğraf çekmek kamera
🎥 film kamerası sinema video
📺 televizyon tv dizi
🔋 pil batarya şarj
🔌 fiş elektrik priz
💡 fikir ampul ışık
🔦 fener el feneri ışık
📚 kitaplar ders okumak kütüphane
📖 kitap açık okumak
📝 not yazı kalem liste
✏ kurşun kalem yazmak
📌 raptiye sabitle iğne
📎 ataç ek dosya
📅 takvim tarih gün
📆 takvim yaprağı tarih randevu
⏰ alarm çalar saat uyanmak
⌛ kum saati bekle zaman
💰 para çuvalı zengin kese
💸 uçan para harcama masraf
💳 kredi kartı ödeme banka
💎 elmas mücevher pırlanta değerli
🔑 anahtar kilit şifre
🔒 kilit kilitli güvenli gizli
🔓 açık kilit serbest
🔨 çekiç alet yasaklama tamir
🛠 aletler tamir çekiç anahtar
⚙ ayarlar dişli çark
🧪 deney tüpü bilim kimya test
💊 ilaç hap sağlık
🛒 alışveriş sepet market
🎟 bilet giriş etkinlik
📢 duyuru hoparlör anons
📣 megafon duyuru tezahürat
📦 kargo paket kutu koli
✉ zarf mektup posta
📧 e-posta mail mesaj
🔗 bağlantı link zincir
🧩 yapboz bulmaca parça
🗑 çöp kutusu sil atmak
🇹🇷 türkiye bayrak türk
🏳 beyaz bayrak teslim
🏴 siyah bayrak
🏁 damalı bayrak yarış bitiş
🚩 kırmızı bayrak uyarı işaret
🏳‍🌈 gökkuşağı bayrağı onur lgbt
`

/** Some characters come with a mark that asks for their coloured form. */
const COLOUR_MARK = /\uFE0F/g

/**
 * The parsed form of TABLE, null until the first lookup, so that loading the module does not cost
 * the splitting of several hundred lines. One map serves all callers and is kept for as long as
 * the module lives; TABLE is a constant, so it never has to be built again. Its keys are the
 * characters as the table writes them, and its values are the rest of each line as one text.
 * Nothing is folded or split into words here: the emoji search does both, and keeps the result for
 * each item.
 */
let table: ReadonlyMap<string, string> | null = null

/** The Turkish words of a character, or an empty text. */
export function turkishWordsOf(character: string): string {
  // The right side of ??= runs only while the map is null, so later calls go straight to the
  // lookup. The trim is needed because the template text begins and ends with a line break, which
  // would otherwise add blank lines that become entries with an empty key. In a Map the last entry
  // for a key wins, so a second line for the same character would replace the words of the first,
  // not add to them. New words for a character therefore belong on its existing line.
  table ??= new Map(
    TABLE.trim()
      .split('\n')
      .map((line) => {
        // The first space ends the character, because its length varies: many take two UTF-16
        // units, and joined ones such as the programmer take more. Both indexOf and slice count in
        // those units, so the cut fits. In the line for 😀 the space is at 2, slice(0, 2) gives the
        // emoji and slice(3) gives the words from "gülümseme" on. Each line must start with its
        // character and have a space after it: with an indent the key would be empty, and with no
        // space at all indexOf gives -1 and the key would lose its last unit.
        const end = line.indexOf(' ')
        // The words keep the order of the line, and that order matters: the search takes the first
        // as the primary word and scores it above the others. The line of ❤ begins with "kalp", so
        // an exact query for it scores 75 there, while 🧡 begins with "turuncu" and has "kalp"
        // second, which scores 60, as long as no English name matches better. Moving a word to the
        // front of a line therefore changes the ranking. Phrases are not kept together: "göz
        // kırpma" at the start of a line is later split, and "göz" alone becomes the primary word.
        return [line.slice(0, end), line.slice(end + 1)]
      }),
  )
  // The table writes its characters without the colour mark, so the mark has to be taken off the
  // argument before the lookup: a heart given as U+2764 U+FE0F finds the line of U+2764. The
  // pattern is global because a joined character, such as the rainbow flag, can carry the mark in
  // its middle. Other additions stay, so a hand with a skin tone finds no line. The empty text for
  // an unknown character is split into no words by the search, which leaves such an emoji to be
  // found by its name and keywords.
  return table.get(character.replace(COLOUR_MARK, '')) ?? ''
}

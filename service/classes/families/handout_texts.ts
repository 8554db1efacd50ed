/*
 * Holds the wording of the sheet that a student takes home for the family, once for each language
 * of PaperInviteLanguage. familyHandouts picks one entry by the language in the request and prints
 * its title, scan and link in that order. The code goes to printSheets for the page as a whole, so
 * it describes all sheets of one print. Only the title is filled in, with the child's name; the
 * two other sentences are printed as they stand here.
 */
import type { PaperInviteLanguage } from "../../../src/core/records/family";

/**
 * The sentences are put into HTML as values, so they are plain text: markup in them would be
 * printed instead of working.
 */
interface HandoutTexts {
  /** Of the page, for browsers and screen readers. */
  code: string;
  /** "{name}" stands for the child's. */
  title: string;
  /**
   * Stands right below the QR image and speaks of "this code", so it must stay next to the
   * picture. It may promise a connection at once because the code is made for this one student.
   */
  scan: string;
  /**
   * Stands right above the typed address and speaks of "this address". That address is made for
   * the class, not for the child, hence the two further steps that it names: choosing the child
   * and waiting for the teacher.
   */
  link: string;
}

/**
 * The keys are what the request sends, the codes are what the page declares: "german" prints with
 * "de", and a key that isn't here prints the English sheet. So english has to stay, as it is the
 * fallback. The Record type makes compiling fail when a language of PaperInviteLanguage has no
 * entry. Each title needs "{name}" exactly once, since only the first one is replaced; it may
 * stand wherever the grammar wants it, as in Russian at the very start.
 */
export const HANDOUT_TEXTS: Record<PaperInviteLanguage, HandoutTexts> = {
  english: {
    code: "en",
    title: "See what {name} learns and makes at school",
    scan: "Open Kivora, create a family account and scan this code. You are connected at once.",
    link: "You can’t scan it? Open this address and choose your child. The teacher then lets you in.",
  },
  spanish_us_la: {
    code: "es-419",
    title: "Vea lo que {name} aprende y crea en la escuela",
    scan: "Abra Kivora, cree una cuenta familiar y escanee este código. La conexión es inmediata.",
    link: "¿No puede escanearlo? Abra esta dirección y elija a su hijo o hija. Después, su docente le dará acceso.",
  },
  spanish_spain: {
    code: "es-ES",
    title: "Descubre lo que {name} aprende y crea en el colegio",
    scan: "Abre Kivora, crea una cuenta familiar y escanea este código. La conexión es inmediata.",
    link: "¿No puedes escanearlo? Abre esta dirección y elige a tu hijo o hija. Después, su docente te dará acceso.",
  },
  french_canada: {
    code: "fr-CA",
    title: "Découvrez ce que {name} apprend et crée à l’école",
    scan: "Ouvrez Kivora, créez un compte familial et numérisez ce code. Vous êtes aussitôt en lien.",
    link: "Impossible de le numériser? Ouvrez cette adresse et choisissez votre enfant. L’enseignant vous donnera ensuite accès.",
  },
  french_france: {
    code: "fr-FR",
    title: "Découvrez ce que {name} apprend et crée à l’école",
    scan: "Ouvrez Kivora, créez un compte famille et scannez ce code. Vous êtes aussitôt connecté.",
    link: "Impossible de le scanner ? Ouvrez cette adresse et choisissez votre enfant. L’enseignant vous donnera ensuite accès.",
  },
  german: {
    code: "de",
    title: "Sehen Sie, was {name} in der Schule lernt und gestaltet",
    scan: "Öffnen Sie Kivora, legen Sie ein Familienkonto an und scannen Sie diesen Code. Sie sind sofort verbunden.",
    link: "Das Scannen geht nicht? Öffnen Sie diese Adresse und wählen Sie Ihr Kind. Danach gibt die Lehrkraft Sie frei.",
  },
  chinese_simplified: {
    code: "zh-Hans",
    title: "看看{name}在学校学到和创作的内容",
    scan: "打开 Kivora，创建家庭账户并扫描此二维码，即可立即连接。",
    link: "无法扫描？请打开此网址并选择您的孩子，之后由老师批准您的访问。",
  },
  chinese_traditional: {
    code: "zh-Hant",
    title: "看看{name}在學校學到和創作的內容",
    scan: "開啟 Kivora，建立家庭帳戶並掃描此 QR 碼，即可立即連結。",
    link: "無法掃描？請開啟此網址並選擇您的孩子，之後由老師核准您的存取。",
  },
  polish: {
    code: "pl",
    title: "Zobacz, czego {name} uczy się i co tworzy w szkole",
    scan: "Otwórz Kivorę, załóż konto rodzinne i zeskanuj ten kod. Połączenie nastąpi od razu.",
    link: "Nie możesz go zeskanować? Otwórz ten adres i wybierz swoje dziecko. Następnie nauczyciel przyzna Ci dostęp.",
  },
  japanese: {
    code: "ja",
    title: "{name}さんが学校で学び、作ったものをご覧ください",
    scan: "Kivoraを開いて家族アカウントを作成し、このコードを読み取ると、すぐにつながります。",
    link: "読み取れない場合は、このアドレスを開いてお子さまを選んでください。その後、先生が承認します。",
  },
  italian: {
    code: "it",
    title: "Scopra che cosa {name} impara e crea a scuola",
    scan: "Apra Kivora, crei un account famiglia e scansioni questo codice. Il collegamento è immediato.",
    link: "Non riesce a scansionarlo? Apra questo indirizzo e scelga suo figlio o sua figlia. L’insegnante le darà poi l’accesso.",
  },
  russian: {
    code: "ru",
    title: "{name}: учёба и творчество в школе",
    scan: "Откройте Kivora, создайте семейную учётную запись и отсканируйте этот код. Доступ откроется сразу.",
    link: "Не получается отсканировать? Откройте этот адрес и выберите своего ребёнка. Затем учитель предоставит вам доступ.",
  },
  korean: {
    code: "ko",
    title: "{name} 학생이 학교에서 배우고 만든 것을 확인하세요",
    scan: "Kivora를 열고 가족 계정을 만든 다음 이 코드를 스캔하세요. 바로 연결됩니다.",
    link: "스캔할 수 없나요? 이 주소를 열고 자녀를 선택하세요. 그다음 선생님이 승인합니다.",
  },
  vietnamese: {
    code: "vi",
    title: "Xem những gì {name} học và làm ở trường",
    scan: "Mở Kivora, tạo tài khoản gia đình và quét mã này. Quý vị được kết nối ngay.",
    link: "Không quét được? Hãy mở địa chỉ này và chọn con của quý vị. Sau đó giáo viên sẽ cho phép truy cập.",
  },
  somali: {
    code: "so",
    title: "Arag waxa {name} ku barto kuna sameeyo dugsiga",
    scan: "Fur Kivora, samee akoon qoys oo iskaan garee koodhkan. Isla markiiba waad ku xidhmaysaa.",
    link: "Ma iskaan garayn kartid? Fur ciwaankan oo dooro ilmahaaga. Kadib macallinka ayaa kuu oggolaanaya.",
  },
};

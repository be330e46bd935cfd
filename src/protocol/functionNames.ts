/**
 * The functions of spreadsheets, by groups, with their names in English, German, French and Spanish. A "-", or
 * nothing at the end of a line, stands for the English name: others are written only where they are certain, as the
 * engine can do nothing with a wrong one.
 */

/** By language. */
export interface FunctionName {
	/**
	 * Required, as every other name falls back on it: a reader that finds nothing under a language
	 * takes this one, as in `entry[language] ?? entry.en`. It is the first word of a row in the
	 * tables below, so a row can leave out translations but not this name.
	 */
	en: string;
	/**
	 * `table` fills "de", "fr" and "es"; any other key, such as "it" or a tag with a region like
	 * "de-DE", gives undefined. The `undefined` in the type makes the compiler ask for a check
	 * before the value is used as a string. A further language needs a further column in the rows
	 * and a further name in the destructuring in `table`, or its words are dropped without an
	 * error.
	 */
	[language: string]: string | undefined;
}

/**
 * Each of these lists is built once, when the module is loaded, and all importers share the same
 * array, so sorting or changing it in place would show everywhere; copy it first. Names come out
 * exactly as typed, upper and lower case included: FV gives "Zielwert" in German and "vf" in
 * Spanish. A comparison with what somebody types therefore has to settle the case itself. The row
 * "DB GDA2" gives a German name and leaves French and Spanish undefined.
 */
export const financialFunctions = table(`
	ACCRINT          AUFGELZINS     INTERET.ACC              INT.ACUM
	ACCRINTM         AUFGELZINSF    INTERET.ACC.MAT          INT.ACUM.V
	AMORDEGRC        AMORDEGRK      -                        AMORTIZ.PROGRE
	AMORLINC         AMORLINEARK    -                        AMORTIZ.LIN
	COUPDAYBS        ZINSTERMTAGVA  NB.JOURS.COUPON.PREC     CUPON.DIAS.L1
	COUPDAYS         ZINSTERMTAGE   NB.JOURS.COUPONS         CUPON.DIAS
	COUPDAYSNC       ZINSTERMTAGNZ  NB.JOURS.COUPON.SUIV     CUPON.DIAS.L2
	COUPNUM          ZINSTERMZAHL   NB.COUPONS               CUPON.NUM
	COUPPCD          ZINSTERMVZ     DATE.COUPON.PREC         CUPON.FECHA.L1
	CUMIPMT          KUMZINSZ       CUMUL.INTER              PAGO.INT.ENTRE
	CUMIPMT_ADD      KUMZINSZ_ADD
	CUMPRINC         KUMKAPITAL     CUMUL.PRINCPER           PAGO.PRINC.ENTRE
	CUMPRINC_ADD     KUMKAPITAL_ADD
	DB               GDA2
	DDB              GDA
	DISC             DISAGIO        TAUX.ESCOMPTE            TASA.DESC
	DOLLARDE         NOTIERUNGDEZ   PRIX.DEC                 MONEDA.DEC
	DOLLARFR         NOTIERUNGBRU   PRIX.FRAC                MONEDA.FRAC
	DURATION
	EFFECT           EFFEKTIV       TAUX.EFFECTIF            INT.EFECTIVO
	EFFECT_ADD       EFFEKTIV_ADD
	FV               Zielwert       VC                       vf
	FVSCHEDULE       ZW2            VC.PAIEMENTS             VF.PLAN
	INTRATE          ZINSSATZ       TAUX.INTERET             TASA.INT
	IPMT             ZINSZ          INTPER                   PAGOINT
	IRR              IKV            TRI                      TIR
	ISPMT
	MDURATION        -              DUREE.MODIFIEE           DURACION.MODIF
	MIRR             QIKV           TRIM                     TIRM
	NOMINAL          -              TAUX.NOMINAL             TASA.NOMINAL
	NOMINAL_ADD
	NPER             Zeitraum
	NPV              NBW            VAN                      VNA
	ODDFPRICE
	ODDFYIELD
	ODDLPRICE
	ODDLYIELD
	OPT_BARRIER
	OPT_PROB_HIT
	OPT_PROB_INMONEY
	OPT_TOUCH
	PDURATION
	PMT              Zahlungen      VPM                      PAGO
	PPMT             KAPZ           PRINCPER                 PAGOPRIN
	PRICE            KURS           PRIX.TITRE               PRECIO
	PRICEDISC        KURSDISAGIO    VALEUR.ENCAISSEMENT      PRECIO.DESCUENTO
	PRICEMAT         KURSFÄLLIG     PRIX.TITRE.ECHEANCE      PRECIO.VENCIMIENTO
	PV               BW             VA                       VA
	RATE             ZINS           TAUX                     TASA
	RECEIVED         AUSZAHLUNG     VALEUR.NOMINALE          CANTIDAD.RECIBIDA
	RRI
	SLN              LIA            AMORLIN
	SYD              DIA
	TBILLEQ          TBILLÄQUIV
	TBILLPRICE       TBILLKURS      PRIX.BON.TRESOR
	TBILLYIELD       TBILLRENDITE   RENDEMENT.BON.TRESOR
	XIRR             XINTZINSFUSS   TRI.PAIEMENTS            TIR.NO.PER
	XNPV             XKAPITALWERT   VAN.PAIEMENTS            VNA.NO.PER
	YIELD            RENDITE        RENDEMENT.TITRE          RENDTO
	YIELDDISC        RENDITEDIS     RENDEMENT.SIMPLE         RENDTO.DESC
	YIELDMAT         RENDITEFÄLL    RENDEMENT.TITRE.ECHEANCE RENDTO.VENCTO
`);

/**
 * The same word may stand in more than one column: IF is "SI" in French and in Spanish. A word may
 * also mean different functions by language: "TRIM" is the French name of MIRR in the financial
 * table, but the English name of a text function, whose French name is "SUPPRESPACE". Whoever
 * looks for a function by its local name must therefore search in one language, not across all
 * columns.
 */
export const logicalFunctions = table(`
	AND     UND        ET          Y
	FALSE   FALSCH     FAUX        FALSO
	IF      WENN       SI          SI
	IFERROR WENNFEHLER SIERREUR    SI.ERROR
	IFNA    WENNNV     SI.NON.DISP SI.ND
	IFS
	NOT     NICHT      NON         NO
	OR      ODER       OU          O
	SWITCH
	TRUE    WAHR       VRAI        VERDADERO
	XOR     XODER      OUX         XO
`);

/**
 * Names can begin with other names, so a search must compare them whole: in German "GROSS" is
 * UPPER and "GROSS2" is PROPER, and LEFT stands beside LEFTB. The row of CODE needs both of its
 * dashes: they hold the German and French places open, so that "CODIGO" arrives as the Spanish
 * name. With one dash less it would become the French one. Umlauts as in "LÄNGE" are kept as they
 * stand, so the file has to stay in an encoding that preserves them.
 */
export const textFunctions = table(`
	ARABIC      ARABISCH
	ASC
	BAHTTEXT
	BASE        BASIS
	CHAR        ZEICHEN     CAR         CARACTER
	CLEAN       SÄUBERN     EPURAGE     LIMPIAR
	CODE        -           -           CODIGO
	CONCAT
	CONCATENATE VERKETTEN   CONCATENER  CONCATENAR
	DECIMAL     DEZIMAL
	DOLLAR      EUR         FRANC       MONEDA
	ENCODEURL
	FILTERXML
	FIND        FINDEN      TROUVE      ENCONTRAR
	FINDB
	FIXED       FEST        CTXT
	JIS
	LEFT        LINKS       GAUCHE      IZQUIERDA
	LEFTB       LINKSB      GAUCHEB     IZQUIERDAB
	LEN         LÄNGE       NBCAR       LARGO
	LENB        LÄNGEB
	LOWER       KLEIN       MINUSCULE   MINUSC
	MID         TEIL        STXT        EXTRAE
	MIDB        TEILB
	NUMBERVALUE ZAHLENWERT
	PROPER      GROSS2      NOMPROPRE   NOMPROPIO
	REGEX
	REPLACE     ERSETZEN    REMPLACER   REEMPLAZAR
	REPLACEB
	REPT        WIEDERHOLEN -           REPETIR
	RIGHT       RECHTS      DROITE      DERECHA
	RIGHTB      RECHTSB     DROITEB     DERECHAB
	ROMAN       RÖMISCH     ROMAIN
	ROT13
	SEARCH      SUCHEN      CHERCHE     HALLAR
	SEARCHB
	SUBSTITUTE  WECHSELN    SUBSTITUE   SUSTITUIR
	T
	TEXT        -           TEXTE       TEXTO
	TEXTJOIN
	TRIM        GLÄTTEN     SUPPRESPACE ESPACIOS
	UNICHAR     UNIZEICHEN  UNICAR
	UNICODE
	UPPER       GROSS       MAJUSCULE   MAYUSC
	VALUE       WERT        CNUM        VALOR
	WEBSERVICE
`);

/**
 * Dots, underscores and digits belong to a name, since rows are cut at blanks alone:
 * WEEKNUM_EXCEL2003 is one word, and the single blank behind it is enough to part it from its
 * German name. The wider gaps elsewhere just line the columns up for the eye. The meaning of a
 * word hangs on its column here too: "DIA" is Spanish for DAY, while the financial table has it as
 * German for SYD.
 */
export const dateAndTimeFunctions = table(`
	DATE              DATUM                   -                     FECHA
	DATEDIF
	DATEVALUE         -                       DATEVAL               FECHANUMERO
	DAY               TAG                     JOUR                  DIA
	DAYS              TAGE                    JOURS                 DIAS
	DAYS360           TAGE360                 JOURS360              DIAS360
	DAYSINMONTH
	DAYSINYEAR
	EASTERSUNDAY      OSTERSONNTAG
	EDATE             EDATUM                  MOIS.DECALER          FECHA.MES
	EOMONTH           MONATSENDE              FIN.MOIS              FIN.MES
	HOUR              STUNDE                  HEURE                 HORA
	ISLEAPYEAR        ISTSCHALTJAHR
	ISOWEEKNUM        ISOKALENDERWOCHE
	MINUTE            -                       -                     MINUTO
	MONTH             MONAT                   MOIS                  MES
	MONTHS            MONATE
	NETWORKDAYS       NETTOARBEITSTAGE        NB.JOURS.OUVRES       DIAS.LAB
	NETWORKDAYS.INTL  NETTOARBEITSTAGE.INTL   NB.JOURS.OUVRES.INTL  DIAS.LAB.INTL
	NOW               JETZT                   MAINTENANT            AHORA
	SECOND            SEKUNDE                 SECONDE               SEGUNDO
	TIME              ZEIT                    TEMPS
	TIMEVALUE         ZEITWERT                TEMPSVAL              HORANUMERO
	TODAY             HEUTE                   AUJOURDHUI            HOY
	WEEKDAY           WOCHENTAG               JOURSEM               DIASEM
	WEEKNUM           KALENDERWOCHE           NO.SEMAINE            NUM.DE.SEMANA
	WEEKNUM_EXCEL2003 KALENDERWOCHE_EXCEL2003
	WEEKNUM_JVR       KALENDERWOCHE_JVR       NO.SEMAINE_JVR        NUM.DE.SEMANA_JVR
	WEEKS             WOCHEN
	WEEKSINYEAR
	WORKDAY           ARBEITSTAG              SERIE.JOUR.OUVRE      DIA.LAB
	WORKDAY.INTL      ARBEITSTAG.INTL         SERIE.JOUR.OUVRE.INTL DIA.LAB.INTL
	YEAR              JAHR                    ANNEE                 AÑO
	YEARFRAC          BRTEILJAHRE             FRACTION.ANNEE        FRAC.AÑO
	YEARS             JAHRE
`);

/**
 * Rows keep their order, as nothing sorts them: HLOOKUP is entry 0 and XLOOKUP entry 3. The last
 * row has one word, so its entry is "XLOOKUP" under `en` with the three translations undefined.
 * The German name of LOOKUP, "VERWEIS", is also the ending of "WVERWEIS" and "SVERWEIS", so a
 * search for a part of a name finds all three.
 */
export const lookupFunctions = table(`
	HLOOKUP WVERWEIS RECHERCHEH BUSCARH
	LOOKUP  VERWEIS  RECHERCHE  BUSCAR
	VLOOKUP SVERWEIS RECHERCHEV BUSCARV
	XLOOKUP
`);

/**
 * A group of one is still an array, so it can be handled like the others. The text between the
 * backticks has three lines, of which the first and the last are blank; `table` trims them away,
 * and one entry is left: ISREF with "ISTBEZUG", "ESTREF" and "ESREF".
 */
export const refFunctions = table(`
	ISREF ISTBEZUG ESTREF ESREF
`);

/**
 * Where a translation exists in a later column, the earlier ones have to be filled, if need be
 * with a dash: SIN has "-", "-", "SENO", which leaves German and French undefined and puts "SENO"
 * under `es`. ACOS can stop after "ARCCOS", because nothing follows it. Names with inner dots such
 * as "M.C.D" stay whole. Variants like CEILING, CEILING.MATH and CEILING.XCL are entries of their
 * own, and a translation of one says nothing about the others: CEILING.MATH has none.
 */
export const mathAndTrigFunctions = table(`
	ABS
	ACOS            ARCCOS
	ACOSH           ARCCOSH
	ACOT            ARCCOT
	ACOTH           ARCCOTH
	AGGREGATE       AGGREGAT          AGREGAT             AGREGAR
	ASIN            ARCSIN            -                   ASENO
	ASINH           ARCSINH           -                   ASENOH
	ATAN            ARCTAN
	ATAN2           ARCTAN2
	ATANH           ARCTANH
	BITAND          BITUND
	BITLSHIFT       BITLVERSCHIEB
	BITOR           BITODER
	BITRSHIFT       BITRVERSCHIEB
	BITXOR          BITXODER
	CEILING         OBERGRENZE        PLAFOND             MULTIPLO.SUPERIOR
	CEILING.MATH
	CEILING.PRECISE OBERGRENZE.GENAU
	CEILING.XCL     OBERGRENZE.EXCEL  PLAFOND.XCL         MULTIPLO.SUPERIOR.XCL
	COLOR
	COMBIN          KOMBINATIONEN     -                   COMBINAT
	COMBINA         KOMBINATIONEN2
	CONVERT_JVR     UMRECHNEN_JVR     CONVERTIR_JVR       CONVERTIR_JVR
	COS
	COSH            COSHYP
	COT
	COTH            COTHYP
	CSC
	CSCH
	DEGREES         GRAD              DEGRES              GRADOS
	EUROCONVERT
	EVEN            GERADE            PAIR                REDONDEA.PAR
	EXP
	FACT            FAKULTÄT
	FLOOR           UNTERGRENZE       PLANCHER            MULTIPLO.INFERIOR
	FLOOR.MATH
	FLOOR.PRECISE   UNTERGRENZE.GENAU
	FLOOR.XCL
	GCD             GGT               PGCD                M.C.D
	GCD_EXCEL2003   GGT_EXCEL2003
	INT             GANZZAHL          ENT                 ENTERO
	ISO.CEILING
	LCM             KGV               PPCM                M.C.M
	LCM_EXCEL2003   KGV_EXCEL2003
	LN
	LOG
	LOG10
	MOD             REST              -                   RESIDUO
	MROUND          VRUNDEN           ARRONDI.AU.MULTIPLE REDOND.MULT
	MULTINOMIAL     POLYNOMIAL        MULTINOMIALE
	ODD             UNGERADE          IMPAIR              REDONDEA.IMPAR
	PI
	POWER           POTENZ            PUISSANCE           POTENCIA
	PRODUCT         PRODUKT           PRODUIT             PRODUCTO
	QUOTIENT        -                 -                   COCIENTE
	RADIANS         BOGENMASS         -                   RADIANES
	RAND            ZUFALLSZAHL       ALEA                ALEATORIO
	RAND.NV
	RANDARRAY
	RANDBETWEEN     ZUFALLSBEREICH    ALEA.ENTRE.BORNES   ALEATORIO.ENTRE
	RANDBETWEEN.NV
	ROUND           RUNDEN            ARRONDI             REDONDEAR
	ROUNDDOWN       ABRUNDEN          ARRONDI.INF         REDONDEAR.MENOS
	ROUNDSIG        RUNDENSIG         ARRONDI_PRECISION   REDONDEAR.PRECISION
	ROUNDUP         AUFRUNDEN         ARRONDI.SUP         REDONDEAR.MAS
	SEC
	SECH
	SERIESSUM       POTENZREIHE       SOMME.SERIES        SUMA.SERIES
	SIGN            VORZEICHEN        SIGNE               SIGNO
	SIN             -                 -                   SENO
	SINH            SINHYP            -                   SENOH
	SQRT            WURZEL            RACINE              RAIZ
	SQRTPI          WURZELPI          RACINE.PI           RAIZ2PI
	SUBTOTAL        TEILERGEBNIS      SOUS.TOTAL          SUBTOTALES
	SUM             SUMME             SOMME               SUMA
	SUMIF           SUMMEWENN         SOMME.SI            SUMAR.SI
	SUMIFS          SUMMEWENNS        SOMME.SI.ENS        SUMAR.SI.CONJUNTO
	SUMSQ           QUADRATESUMME     SOMME.CARRES        SUMA.CUADRADOS
	TAN
	TANH            TANHYP
	TRUNC           KÜRZEN            TRONQUE             TRUNCAR
`);

/**
 * Dots tell functions apart here, so they must not be stripped or evened out before a comparison:
 * BETA.DIST and BETADIST are two entries, in German "BETA.VERT" and "BETAVERT". Their translations
 * are independent as well: BETADIST has French and Spanish names, while BETA.DIST falls back on
 * English in both. Nothing checks for rows that occur twice, so before adding a function look for
 * its exact spelling, dots included; a second row would simply give a second entry.
 */
export const statisticalFunctions = table(`
	AVEDEV                   MITTELABW         ECART.MOYEN                  DESVPROM
	AVERAGE                  MITTELWERT        MOYENNE                      PROMEDIO
	AVERAGEA                 MITTELWERTA       -                            PROMEDIOA
	AVERAGEIF                MITTELWERTWENN    MOYENNE.SI                   PROMEDIO.SI
	AVERAGEIFS               MITTELWERTWENNS   MOYENNE.SI.ENS               PROMEDIO.SI.CONJUNTO
	B
	BETA.DIST                BETA.VERT
	BETA.INV
	BETADIST                 BETAVERT          LOI.BETA                     DISTR.BETA
	BETAINV                  -                 BETA.INVERSE                 DISTR.BETA.INV
	BINOM.DIST               BINOM.VERT
	BINOM.INV
	BINOMDIST                BINOMVERT         LOI.BINOMIALE                DISTR.BINOM
	CHIDIST                  CHIVERT           LOI.KHIDEUX                  DISTR.CHI
	CHIINV                   -                 KHIDEUX.INVERSE              PRUEBA.CHI.INV
	CHISQ.DIST               CHIQU.VERT
	CHISQ.DIST.RT            CHIQU.VERT.RE
	CHISQ.INV                CHIQU.INV
	CHISQ.INV.RT             CHIQU.INV.RE
	CHISQ.TEST               CHIQU.TEST
	CHISQDIST
	CHISQINV
	CHITEST                  -                 TEST.KHIDEUX                 PRUEBA.CHI
	CONFIDENCE               KONFIDENZ         INTERVALLE.CONFIANCE         INTERVALO.CONFIANZA
	CONFIDENCE.NORM          KONFIDENZ.NORM
	CONFIDENCE.T             KONFIDENZ.T
	CORREL                   KORREL            COEFFICIENT.CORRELATION      COEF.DE.CORREL
	COUNT                    ANZAHL            NB                           CONTAR
	COUNTA                   ANZAHL2           NBVAL                        CONTARA
	COUNTBLANK               ANZAHLLEEREZELLEN NB.VIDE                      CONTAR.BLANCO
	COUNTIF                  ZÄHLENWENN        NB.SI                        CONTAR.SI
	COUNTIFS                 ZÄHLENWENNS       NB.SI.ENS                    CONTAR.SI.CONJUNTO
	COVAR                    KOVAR             COVARIANCE
	COVARIANCE.P             KOVARIANZ.P
	COVARIANCE.S             KOVARIANZ.S
	CRITBINOM                KRITBINOM         CRITERE.LOI.BINOMIALE        BINOM.CRIT
	DEVSQ                    SUMQUADABW        SOMME.CARRES.ECARTS          DESVIA2
	ERF.PRECISE
	ERFC.PRECISE
	EXPON.DIST               EXPON.VERT
	EXPONDIST                EXPONVERT         LOI.EXPONENTIELLE            DISTR.EXP
	F.DIST                   F.VERT
	F.DIST.RT                F.VERT.RE
	F.INV
	F.INV.RT                 F.INV.RE
	F.TEST
	FISHER
	FISHERINV                -                 FISHER.INVERSE               PRUEBA.FISHER.INV
	FORECAST                 -                 PREVISION                    PRONOSTICO
	FORECAST.ETS.ADD
	FORECAST.ETS.MULT
	FORECAST.ETS.PI.ADD
	FORECAST.ETS.PI.MULT
	FORECAST.ETS.SEASONALITY
	FORECAST.ETS.STAT.ADD
	FORECAST.ETS.STAT.MULT
	FORECAST.LINEAR
	FTEST                    -                 TEST.F                       PRUEBA.F
	GAMMA
	GAMMA.DIST               GAMMA.VERT
	GAMMA.INV
	GAMMADIST                GAMMAVERT         LOI.GAMMA                    DISTR.GAMMA
	GAMMAINV                 -                 LOI.GAMMA.INVERSE            DISTR.GAMMA.INV
	GAMMALN                  -                 LNGAMMA                      GAMMA.LN
	GAMMALN.PRECISE          GAMMALN.GENAU
	GAUSS
	GEOMEAN                  GEOMITTEL         MOYENNE.GEOMETRIQUE          MEDIA.GEOM
	HARMEAN                  HARMITTEL         MOYENNE.HARMONIQUE           MEDIA.ARMO
	HYPGEOM.DIST             HYPGEOM.VERT
	HYPGEOMDIST              HYPGEOMVERT       LOI.HYPERGEOMETRIQUE         DISTR.HIPERGEOM
	INTERCEPT                ACHSENABSCHNITT   ORDONNEE.ORIGINE             INTERSECCION.EJE
	KURT                     -                 KURTOSIS                     CURTOSIS
	LARGE                    KGRÖSSTE          GRANDE.VALEUR                K.ESIMO.MAYOR
	LOGINV                   -                 LOI.LOGNORMALE.INVERSE       DISTR.LOG.INV
	LOGNORM.DIST             LOGNORM.VERT
	LOGNORM.INV
	LOGNORMDIST              LOGNORMVERT       LOI.LOGNORMALE               DISTR.LOG.NORM
	MAX
	MAXA
	MAXIFS
	MEDIAN                   -                 MEDIANE                      MEDIANA
	MIN
	MINA
	MINIFS
	MODE                     MODALWERT         -                            MODA
	MODE.SNGL
	NEGBINOM.DIST            NEGBINOM.VERT
	NEGBINOMDIST             NEGBINOMVERT      LOI.BINOMIALE.NEG
	NORM.DIST                NORM.VERT
	NORM.INV
	NORM.S.DIST              NORM.S.VERT
	NORM.S.INV
	NORMDIST                 NORMVERT          LOI.NORMALE                  DISTR.NORM
	NORMINV                  -                 LOI.NORMALE.INVERSE          DISTR.NORM.INV
	NORMSDIST                STANDNORMVERT     LOI.NORMALE.STANDARD         DISTR.NORM.ESTAND
	NORMSINV                 STANDNORMINV      LOI.NORMALE.STANDARD.INVERSE DISTR.NORM.ESTAND.INV
	PEARSON
	PERCENTILE               QUANTIL           CENTILE                      PERCENTIL
	PERCENTILE.EXC           QUANTIL.EXKL
	PERCENTILE.INC           QUANTIL.INKL
	PERCENTRANK              QUANTILSRANG      RANG.POURCENTAGE             RANGO.PERCENTIL
	PERCENTRANK.EXC          QUANTILSRANG.EXKL
	PERCENTRANK.INC          QUANTILSRANG.INKL
	PERMUT                   VARIATIONEN       PERMUTATION                  PERMUTACIONES
	PERMUTATIONA             VARIATIONEN2
	PHI
	PROB                     WAHRSCHBEREICH    PROBABILITE                  PROBABILIDAD
	QUARTILE                 -                 -                            CUARTIL
	QUARTILE.EXC             QUARTILE.EXKL
	QUARTILE.INC             QUARTILE.INKL
	RANK                     RANG              RANG                         JERARQUIA
	RANK.AVG                 RANG.MITTELW
	RANK.EQ                  RANG.GLEICH
	RSQ                      BESTIMMTHEITSMASS COEFFICIENT.DETERMINATION    COEFICIENTE.R2
	SKEW                     SCHIEFE           COEFFICIENT.ASYMETRIE        COEFICIENTE.ASIMETRIA
	SKEWP                    SCHIEFEP
	SLOPE                    STEIGUNG          PENTE                        PENDIENTE
	SMALL                    KKLEINSTE         PETITE.VALEUR                K.ESIMO.MENOR
	STANDARDIZE              STANDARDISIERUNG  CENTREE.REDUITE              NORMALIZACION
	STDEV                    STABW             ECARTYPE                     DESVEST
	STDEV.P                  STABW.N
	STDEV.S                  STABW.S
	STDEVA                   STABWA            -                            DESVESTA
	STDEVP                   STABWN            ECARTYPEP                    DESVESTP
	STDEVPA                  STABWNA           -                            DESVESTPA
	STEYX                    STFEHLERYX        ERREUR.TYPE.XY               ERROR.TIPICO.XY
	T.DIST                   T.VERT
	T.DIST.2T                T.VERT.2S
	T.DIST.RT                T.VERT.RE
	T.INV
	T.INV.2T                 T.INV.2S
	T.TEST
	TDIST                    TVERT             LOI.STUDENT                  DISTR.T
	TINV                     -                 LOI.STUDENT.INVERSE          DISTR.T.INV
	TRIMMEAN                 GESTUTZTMITTEL    MOYENNE.REDUITE              MEDIA.ACOTADA
	TTEST                    -                 TEST.STUDENT                 PRUEBA.T
	VAR                      VARIANZ
	VAR.P
	VAR.S
	VARA                     VARIANZA
	VARP                     VARIANZEN
	VARPA                    VARIANZENA
	WEIBULL                  -                 LOI.WEIBULL
	WEIBULL.DIST             WEIBULL.VERT
	Z.TEST                   G.TEST
	ZTEST                    GTEST             TEST.Z                       PRUEBA.Z
`);

/**
 * The translations can't be worked out from the names of the plain functions with a prefix, so
 * each is written out: STDEV is "STABW" in German, but DSTDEV is "DBSTDABW". Every row here has a
 * German and a Spanish name; the dash in the row of DCOUNT keeps "BDCONTAR" from sliding into the
 * French column.
 */
export const databaseFunctions = table(`
	DAVERAGE DBMITTELWERT BDMOYENNE  BDPROMEDIO
	DCOUNT   DBANZAHL     -          BDCONTAR
	DCOUNTA  DBANZAHL2    BDNBVAL    BDCONTARA
	DGET     DBAUSZUG     BDLIRE     BDEXTRAER
	DMAX     DBMAX        BDMAX      BDMAX
	DMIN     DBMIN        BDMIN      BDMIN
	DPRODUCT DBPRODUKT    BDPRODUIT  BDPRODUCTO
	DSTDEV   DBSTDABW     BDECARTYPE BDDESVEST
	DSUM     DBSUMME      BDSOMME    BDSUMA
	DVAR     DBVARIANZ    BDVAR      BDVAR
	DVARP    DBVARIANZEN  BDVARP     BDVARP
`);

/**
 * The group is decided by the table in which a row stands, not by the look of its name: ISREF is
 * in `refFunctions`, though it resembles the IS… functions here. Moving a row to another table
 * changes its group and nothing else about the entry. ISEVEN and ISEVEN_ADD are separate, and the
 * second has a German name alone.
 */
export const informationFunctions = table(`
	CELL       ZELLE           CELLULE     CELDA
	CURRENT
	FORMULA
	INFO
	ISBLANK    ISTLEER         ESTVIDE     ESBLANCO
	ISERR      ISTFEHL         ESTERR      ESERR
	ISERROR    ISTFEHLER       ESTERREUR   ESERROR
	ISEVEN     ISTGERADE       EST.PAIR    ES.PAR
	ISEVEN_ADD ISTGERADE_ADD
	ISFORMULA  ISTFORMEL       ESTFORMULE  ESFORMULA
	ISLOGICAL  ISTLOG          ESTLOGIQUE  ESLOGICO
	ISNA       ISTNV           ESTNA       ESNOD
	ISNONTEXT  ISTKTEXT        ESTNONTEXTE ESNOTEXTO
	ISNUMBER   ISTZAHL         ESTNUM      ESNUMERO
	ISODD      ISTUNGERADE     EST.IMPAIR  ES.IMPAR
	ISODD_ADD  ISTUNGERADE_ADD
	ISTEXT     ISTTEXT         ESTTEXTE    ESTEXTO
	N
	NA         NV              -           NOD
	TYPE       TYP             -           TIPO
`);

/**
 * Both ways to leave a name out can meet in one row: MMULT has a dash for German, "PRODUITMAT" for
 * French and nothing for Spanish. Its entry has undefined under `de` and under `es`, so a reader
 * can't tell a dash from a row that ends early, and needs one check for both.
 */
export const arrayFunctions = table(`
	FOURIER
	FREQUENCY  HÄUFIGKEIT    FREQUENCE   FRECUENCIA
	GROWTH     VARIATION     CROISSANCE  CRECIMIENTO
	LINEST     RGP           DROITEREG   ESTIMACION.LINEAL
	LOGEST     RKP           LOGREG      ESTIMACION.LOGARITMICA
	MDETERM    MDET          DETERMAT
	MINVERSE   MINV          INVERSEMAT  MINVERSA
	MMULT      -             PRODUITMAT
	MUNIT
	SEQUENCE
	SUMPRODUCT SUMMENPRODUKT SOMMEPROD   SUMAPRODUCTO
	SUMX2MY2   SUMMEX2MY2    SOMME.X2MY2 SUMAX2MENOSY2
	SUMX2PY2   SUMMEX2PY2    SOMME.X2PY2 SUMAX2MASY2
	SUMXMY2    SUMMEXMY2     SOMME.XMY2  SUMAXMENOSY2
	TRANSPOSE  MTRANS        -           TRANSPONER
	TREND      -             TENDANCE    TENDENCIA
`);

/**
 * Some names differ by very little, and both have to stay: ERROR.TYPE is "TIPO.DE.ERROR" in
 * Spanish, ERRORTYPE is "TIPO.DE.ERROR.JVR". What stands between the backticks is data to the last
 * character: a remark or a commented-out row put there would be read as a further function, with
 * its first word as the English name.
 */
export const spreadsheetFunctions = table(`
	ADDRESS      ADRESSE    ADRESSE     DIRECCION
	AREAS        BEREICHE   ZONES
	CHOOSE       WAHL       CHOISIR     ELEGIR
	COLUMN       SPALTE     COLONNE     COLUMNA
	COLUMNS      SPALTEN    COLONNES    COLUMNAS
	DDE
	ERROR.TYPE   FEHLER.TYP TYPE.ERREUR TIPO.DE.ERROR
	ERRORTYPE    FEHLERTYP  TYPEERREUR  TIPO.DE.ERROR.JVR
	FILTER
	GETPIVOTDATA
	HYPERLINK    -          -           HIPERVINCULO
	INDEX        -          -           INDICE
	INDIRECT     INDIREKT   -           INDIRECTO
	LET
	MATCH        VERGLEICH  EQUIV       COINCIDIR
	OFFSET       -          DECALER     DESREF
	ROW          ZEILE      LIGNE       FILA
	ROWS         ZEILEN     LIGNES      FILAS
	SHEET
	SHEETS
	SORT
	SORTBY
	STYLE
	UNIQUE
`);

/**
 * Turns the text of a table into entries, one for each line, in the order of the lines. It is a
 * function declaration on purpose of order: the constants above call it while the module is still
 * loading, which works because declarations are hoisted. As a `const` with an arrow function down
 * here it would throw a ReferenceError at the first table.
 */
function table(lines: string): FunctionName[] {
	// The text begins with the line feed after the opening backtick and ends with the one before
	// the closing backtick. Without this trim, both would give an empty line and so an entry whose
	// `en` is an empty string. Blank lines between rows aren't taken out, so a table must not have
	// any.
	return lines
		.trim()
		.split('\n')
		.map((line) => {
			// The inner trim takes off the tab that indents the row; left on, it would become part
			// of the English name. Columns are parted by one or more blanks, so a tab between two
			// names would join them into one word, and no name may hold a blank itself.
			const [en, ...others] = line.trim().split(/ +/);
			// Dashes are replaced only after the split, so that they still count as places.
			// "AMORDEGRC AMORDEGRK - AMORTIZ.PROGRE" leaves three words in `others`, which become
			// "AMORDEGRK", undefined and "AMORTIZ.PROGRE". Places beyond the end of a short row
			// come out undefined by destructuring, and words after the third are ignored.
			const [de, fr, es] = others.map((name) => (name === '-' ? undefined : name));
			// The keys `de`, `fr` and `es` are there even when their value is undefined. Test the
			// value, then, and not the key: `'fr' in entry` is true for XLOOKUP too, which has no
			// French name.
			return { en, de, fr, es };
		});
}

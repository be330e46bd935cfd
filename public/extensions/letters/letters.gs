/** Writes letters: its menu opens a page beside the document, which asks for whom. */

function onOpen() {
	DocumentApp.getUi().createAddonMenu().addItem('Write a Letter', 'askForName').addToUi();
}

function askForName() {
	const page = HtmlService.createTemplateFromFile('sidebar');
	page.name = PropertiesService.getUserProperties().getProperty('name') ?? '';
	DocumentApp.getUi().showSidebar(page.evaluate());
}

/** Gives whether there is a letter now. */
function writeLetter(name) {
	const texts = readTexts();
	const translate = (text) => (texts[text] ?? text).replace('%1', () => name);
	const ui = DocumentApp.getUi();
	const question = translate('Is %1 a friend of yours?');
	const answer = ui.alert(translate('Letters'), question, ui.ButtonSet.YES_NO);
	if (answer === ui.Button.CLOSE) return false;
	const isFriend = answer === ui.Button.YES;
	const endings = readFile('endings.json');
	const lines = [
		isFriend ? 'Hello %1,' : 'Dear %1,',
		'Thank you for your letter.',
		isFriend ? endings.friend : endings.other,
	];
	DocumentApp.getActiveDocument()
		.getCursor()
		.insertText(`${lines.map(translate).join('\n')}\n`);
	PropertiesService.getUserProperties().setProperty('name', name);
	return true;
}

/** Those with a file in `l10n/`. */
const languages = new Set(
	(
		'ar bg ca cs cy da de el eo es eu fi fr ga gl he hr hu hy id is it ja kk ko ' +
		'lo lt nb nl nn oc pl pt pt_BR ro ru sk sl sq sv tr uk vi zh_CN zh_TW'
	).split(' '),
);

/** From English into the user's language, as far as there are any. */
function readTexts() {
	const locale = Session.getActiveUserLocale().replaceAll('-', '_');
	const language = [locale, locale.split('_')[0]].find((name) => languages.has(name));
	return language ? readFile(`l10n/${language}.json`) : {};
}

/** One of its own, as from any other address that lets pages read it. */
function readFile(name) {
	return JSON.parse(UrlFetchApp.fetch(`letters/${name}`).getContentText());
}

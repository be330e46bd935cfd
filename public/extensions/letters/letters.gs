/** Writes letters: its menu opens a page beside the document, which asks for whom. */

function onOpen() {
	DocumentApp.getUi().createAddonMenu().addItem('Write a Letter', 'askForName').addToUi();
}

function askForName() {
	const page = HtmlService.createTemplateFromFile('sidebar');
	page.name = PropertiesService.getUserProperties().getProperty('name') ?? '';
	DocumentApp.getUi().showSidebar(page.evaluate().setTitle('Letters'));
}

/** Gives whether there is a letter now. */
function writeLetter(name) {
	const ui = DocumentApp.getUi();
	const answer = ui.alert('Letters', `Is ${name} a friend of yours?`, ui.ButtonSet.YES_NO);
	if (answer === ui.Button.CLOSE) return false;
	const isFriend = answer === ui.Button.YES;
	// A file of its own, as any other address that lets pages read it.
	const endings = JSON.parse(UrlFetchApp.fetch('letters/endings.json').getContentText());
	const lines = [
		`${isFriend ? 'Hello' : 'Dear'} ${name},`,
		'Thank you for your letter.',
		isFriend ? endings.friend : endings.other,
	];
	DocumentApp.getActiveDocument()
		.getCursor()
		.insertText(`${lines.join('\n')}\n`);
	PropertiesService.getUserProperties().setProperty('name', name);
	return true;
}

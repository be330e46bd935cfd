import { startPage } from '../kit/start';

void startPage(async () => {
	const { SharedSettingsPage } = await import('./SharedSettingsPage');
	await new SharedSettingsPage().init();
});

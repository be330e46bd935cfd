import { startPage } from '../kit/start';

void startPage(async () => {
	const { startConsole } = await import('./console');
	startConsole();
});

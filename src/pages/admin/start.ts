import { languageOfPage, startPage } from '../kit/start';

void startPage(async () => {
	const { startConsole } = await import('./console');
	startConsole();
	// People open it by themselves: no editor says which language they read.
}, languageOfPage(navigator.language));

/** Elements of a view are made anew when something changes. Who types, chooses or scrolls there must not notice. */

export function keepPlace(area: HTMLElement, change: () => void): void {
	const focused = area.contains(document.activeElement) ? (document.activeElement as HTMLElement) : undefined;
	const { scrollTop } = area;
	const alike = (element: HTMLElement) =>
		element.id
			? [...area.querySelectorAll<HTMLElement>(`#${CSS.escape(element.id)}`)]
			: [...area.getElementsByTagName(element.tagName)].filter(
					({ className }) => className === element.className,
				);
	const at = focused ? alike(focused).indexOf(focused) : -1;
	change();
	area.scrollTop = scrollTop;
	if (!focused) return;
	const again = alike(focused)[at] as HTMLElement | undefined;
	// Something always has the keyboard.
	(again ?? area.closest<HTMLElement>('[tabindex]'))?.focus();
	if (
		focused instanceof HTMLInputElement &&
		again instanceof HTMLInputElement &&
		focused.type !== 'checkbox'
	) {
		again.setSelectionRange(focused.selectionStart, focused.selectionEnd);
	}
}

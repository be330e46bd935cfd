/** The view "new": what is shown there of all templates, and what people do with them. */

import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import { accountTemplates } from '../accounts/accountPresets';
import { getRegisteredCloudProviders } from '../accounts/storedAccounts';
import { templateTypeOf } from '../documentTypes';
import { homeTemplatesSection } from '../homeTemplates';
import { openCopy, pickFile } from '../opening';
import { templatesLoading } from '../shared';
import type { BackstageShell } from '../shell';
import { accountTemplateSections, newViewStartRow, templateExplorer, templateSections } from './gallery';
import { manageTemplatesList, manageTemplatesView } from './myTemplates';
import type { FavoriteState, Template } from './templateCard';
import { addTemplateDialog, removeTemplateDialog, renameTemplateDialog } from './templateDialogs';
import {
	addUserTemplate,
	loadTemplates,
	newFileName,
	type PickedFile,
	pickedFile,
	readFavorites,
	readUserTemplates,
	removeUserTemplate,
	renameUserTemplate,
	templateFiles,
	templatesOfApp,
	toggleFavorite,
} from './templateLibrary';
import type { TemplateFilter } from './templateSearch';

/**
 * Lives longer than the elements it builds. Each refresh of the shell makes the view anew from
 * these fields, so the search, the filter and the page for managing survive it, until the
 * backstage is hidden.
 */
class NewView {
	/**
	 * A copy of what is stored. It has to be read again after each change, as `finish` does, or
	 * the next build shows the old list.
	 */
	private userTemplates = readUserTemplates();
	/**
	 * Ids only, and some may belong to templates that are gone.
	 */
	private favorites = readFavorites();
	private searchQuery = '';
	private filter: TemplateFilter;
	/** One's own templates stand there to be changed. */
	private isManaging = false;
	private manageSearchQuery = '';
	private manageFilter: TemplateFilter = 'all';
	/**
	 * The element that is in the page now, kept so that a search can replace it; `manageList` is
	 * the same for the page for managing.
	 */
	private sections?: Element;
	private manageList?: Element;

	constructor(private readonly shell: BackstageShell) {
		const type = shell.map.getDocType();
		// Begins with the templates that fit the open document, or with all when the map gives no
		// type.
		this.filter = type ? templateTypeOf[type] : 'all';
	}

	/** The first row of the view "home". */
	buildHomeRow(): HTMLElement {
		if (!this.hasTemplates()) return <div class="backstage-home-templates-row">{templatesLoading()}</div>;
		return homeTemplatesSection({
			...this.startRow(),
			onMoreTemplatesClick: () => this.shell.showView('new'),
		});
	}

	/**
	 * Managing comes before the question whether the app's templates are there, because one's own
	 * are read from the browser and needn't wait for them.
	 */
	build(): HTMLElement {
		if (this.isManaging) return this.buildManageView();
		if (!this.hasTemplates()) return templatesLoading();
		this.sections = this.buildSections();
		return templateExplorer({
			startRow: newViewStartRow(this.startRow()),
			searchQuery: this.searchQuery,
			// Only the sections are built again. A refresh of the whole view would replace the
			// field in which somebody is typing.
			onSearchInput: (text) => {
				this.searchQuery = text;
				this.refreshSections();
			},
			filter: this.filter,
			onFilterChange: (filter) => {
				this.filter = filter;
				this.refreshSections();
			},
			sections: this.sections,
		});
	}

	/** The view is built again once they are there. */
	private hasTemplates(): boolean {
		// `loadTemplates` sets its result even when the request fails, with empty lists then. That
		// is why the refresh finds something here and doesn't start loading over and over.
		if (templatesOfApp()) return true;
		void loadTemplates().then(() => this.shell.refresh());
		return false;
	}

	// --- The gallery

	private startRow() {
		// Only to be called after `hasTemplates` has said yes; before that there is nothing to
		// take apart.
		const { builtIn, blank } = templatesOfApp()!;
		// The favourites keep their stored order, and an id without a template is passed over: of
		// "a", "gone" and "b", the cards of "a" and "b" remain. Templates of accounts aren't
		// looked up here.
		const all = [...this.userTemplates, ...builtIn];
		return {
			favoriteTemplates: this.favorites.flatMap((id) => all.find((template) => template.id === id) ?? []),
			blankTemplates: blank,
			onTemplateClick: this.begin,
			favoriteState: this.favoriteState,
		};
	}

	private buildSections(): HTMLElement {
		// `searchText` is in small letters, so the query has to be as well: " Letter " becomes
		// "letter". An empty query is contained in every text and hides nothing.
		const query = this.searchQuery.trim().toLowerCase();
		// Type and text must both fit. One's own templates, those of accounts and the built-in
		// ones all pass through this test; the row above them does not.
		const isShown = ({ type, searchText }: Template) =>
			(this.filter === 'all' || type === this.filter) && searchText.includes(query);
		return templateSections({
			userTemplates: this.userTemplates.filter(isShown),
			onAddTemplate: () => this.showAddTemplateDialog(),
			onManageTemplates: () => this.manage(true),
			accountSections: accountTemplateSections(accountTemplates(), getRegisteredCloudProviders()).map(
				({ heading, templates }) => ({ heading, templates: templates.filter(isShown) }),
			),
			builtInTemplates: templatesOfApp()!.builtIn.filter(isShown),
			searchQuery: this.searchQuery,
			onClick: this.begin,
			favoriteState: this.favoriteState,
		});
	}

	private refreshSections(): void {
		const sections = this.buildSections();
		this.sections!.replaceWith(sections);
		// Without this, the next search would try to replace an element that has already left the
		// page.
		this.sections = sections;
	}

	/**
	 * An arrow function in a field, because it is handed on as a bare callback and would lose
	 * `this` as a method.
	 */
	private readonly begin = (template: Template): void => {
		this.shell.controller.hide();
		openCopy(template.path, newFileName(template));
	};

	private readonly favoriteState = (template: Template): FavoriteState => ({
		isFavorite: this.favorites.includes(template.id),
		onToggle: () => {
			toggleFavorite(template);
			// Read back from storage, not changed in memory: if storing failed, the star keeps
			// showing what is really stored.
			this.favorites = readFavorites();
			this.shell.refresh();
		},
	});

	// --- One's own templates

	private manage(isManaging: boolean): void {
		// Has to be set before `showView`, since `build` decides by it which page to make.
		this.isManaging = isManaging;
		this.shell.showView('new');
		// The button that was pressed disappears with its page, so the focus goes to the one that
		// leads back. It may be missing while the app's templates are still loading, hence the
		// `?.` below.
		const next = isManaging ? '.backstage-manage-templates-back' : '.backstage-manage-templates-button';
		this.shell.container.querySelector<HTMLElement>(next)?.focus();
	}

	/**
	 * Search and filter have fields of their own here, so those of the gallery are unchanged when
	 * people return. As there, only the list is replaced while somebody types.
	 */
	private buildManageView(): HTMLElement {
		this.manageList = this.buildManageTemplatesList();
		const refresh = () => {
			const list = this.buildManageTemplatesList();
			this.manageList!.replaceWith(list);
			this.manageList = list;
		};
		return manageTemplatesView({
			onBack: () => this.manage(false),
			onAdd: () => this.showAddTemplateDialog(),
			hasTemplates: this.userTemplates.length > 0,
			searchQuery: this.manageSearchQuery,
			onSearchInput: (text) => {
				this.manageSearchQuery = text;
				refresh();
			},
			filter: this.manageFilter,
			onFilterChange: (filter) => {
				this.manageFilter = filter;
				refresh();
			},
			list: this.manageList,
		});
	}

	private buildManageTemplatesList(): HTMLElement {
		const query = this.manageSearchQuery.trim().toLowerCase();
		return manageTemplatesList({
			templates: this.userTemplates.filter(
				({ name, type }) =>
					(this.manageFilter === 'all' || type === this.manageFilter) && name.toLowerCase().includes(query),
			),
			searchQuery: this.manageSearchQuery,
			onRename: (template) => this.showRenameTemplateDialog(template),
			onRemove: (template) => this.showRemoveTemplateDialog(template),
		});
	}

	private showAddTemplateDialog(): void {
		this.shell.mountDialog((close) => {
			const { element, setFile } = addTemplateDialog({
				onBrowse: async () => {
					// When no file was picked, the empty result is passed on and the dialog stays
					// as it is.
					const file = await pickFile(templateFiles);
					return file && pickedFile(file);
				},
				onAdd: async (file: PickedFile, name: string) => {
					const isAdded = await addUserTemplate(file, name);
					// Closes the dialog only on success. Otherwise the `false` that is returned
					// makes the dialog show its error and keep file and name for another try.
					if (isAdded) this.finish(close, _('"%1" is now one of your templates.'), name);
					return isAdded;
				},
				onCancel: close,
			});
			// Browsers allow a drop only where `dragover` has been cancelled. The listeners are on
			// the whole dialog, so a file needn't hit the marked area.
			element.addEventListener('dragover', (event) => event.preventDefault());
			element.addEventListener('drop', (event) => {
				// Otherwise the browser would handle the file itself and could leave the page to
				// open it.
				event.preventDefault();
				// Of several files only the first is taken. Dragged text brings no file and does
				// nothing.
				const file = event.dataTransfer?.files[0];
				if (file) setFile(pickedFile(file));
			});
			return element;
		});
	}

	private showRenameTemplateDialog(template: Template): void {
		this.shell.mountDialog((close) =>
			renameTemplateDialog({
				name: template.name,
				onRename: async (name) => {
					const isRenamed = renameUserTemplate(template, name);
					// As with adding, a failure leaves the dialog open with what was typed.
					if (isRenamed) this.finish(close, _('The template is now called "%1".'), name);
					return isRenamed;
				},
				onCancel: close,
			}),
		);
	}

	private showRemoveTemplateDialog(template: Template): void {
		this.shell.mountDialog((close) =>
			removeTemplateDialog({
				name: template.name,
				// Unlike the other two dialogs, this one closes either way, and the text at the
				// end tells how it went.
				onConfirm: () => {
					const isRemoved = removeUserTemplate(template);
					const text = isRemoved ? _('"%1" has been removed.') : _('"%1" could not be removed.');
					this.finish(close, text, template.name);
				},
				onCancel: close,
			}),
		);
	}

	/** The dialog gives the focus back first, so that it stays at its place in the new view. */
	private finish(close: () => void, text: string, name: string): void {
		// The order matters: the list must be fresh before the view is built from it.
		this.userTemplates = readUserTemplates();
		close();
		this.shell.refresh();
		// A function, so that a `$` in the name of a template is shown as it is.
		this.shell.showSnackbar(text.replace('%1', () => name));
	}
}

/** Each opening of the backstage begins anew: the document can be another one, and other windows may have added templates. */
let current: NewView | undefined;

/**
 * The views "new" and "home" share one instance, so a favourite chosen in one is there in the
 * other. `once` fits because each new instance registers its own listener.
 */
function viewIn(shell: BackstageShell): NewView {
	if (!current) {
		current = new NewView(shell);
		shell.map.once('backstagehide', () => {
			current = undefined;
		});
	}
	return current;
}

export const newView = (shell: BackstageShell): HTMLElement => viewIn(shell).build();

export const homeTemplatesRow = (shell: BackstageShell): HTMLElement => viewIn(shell).buildHomeRow();

// Runs on the server, where `vyx` is the document.

remote.insertNote = (note) => vyx.insert(note);

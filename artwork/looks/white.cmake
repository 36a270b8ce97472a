# The colours of the white theme, for offices and daylight. style.css.in says what each is for.
set(text "#555555")
set(text_strong "#2f3539")
set(text_weak "#7b858b")
set(title "#007a9b")

set(dialog_top "#ffffff")
set(dialog_bottom "rgb(211, 211, 211)")
set(window_top "#ffffff")
set(window_bottom "rgb(211, 211, 211)")
set(window_picture "back.png")

set(panel "#ffffff")
set(panel_edge "#dde2e5")
set(field "#ffffff")
set(field_other "#f6f8f9")
set(field_edge "#c5cdd1")
set(grid "#e3e8ea")
set(sunken "#eef1f2")

set(button_top "#ffffff")
set(button_bottom "#ffffff")
set(button_edge "#c5cdd1")
set(button_hover "#eaf6fa")
set(bar_top "#f6f8f9")
set(bar_bottom "#f6f8f9")
set(menu "#ffffff")
set(scroll_handle "#c5cdd1")

set(tab_text "#555555")
set(tab_size "11px")
set(tab_top "#eef1f3")
set(tab_bottom "#eef1f3")
set(tab_selected_text "#2f3539")
set(tab_selected_top "#ffffff")
set(tab_selected_bottom "#ffffff")

set(status_back "qlineargradient(x1: 0, y1: 0, x2: 0, y2: 1, stop: 0 white, stop: 1 rgb(221, 221, 221))")
set(status_edge "border: 1px solid #dddddd;")
set(status_text "#555555")

set(fader "#fbfcfc")
set(fader_colors "qproperty-boxColor: #ffffff; qproperty-boxEdgeColor: #c5cdd1; qproperty-textColor: #3d454a;
    qproperty-grooveColor: #d5dbde; qproperty-scaleColor: #b7c0c5;")
